/** Computes the figures of the bar at the top, and turns them into texts. */
import { getLoanInterestRate, type ReputationGrade } from '../../rules/company/reputation.ts';
import type { HiredEmployee } from '../../rules/records/staff.ts';
import { getAssignedHrSkillValue, type StaffMember } from '../../rules/staff/assignedHrStaff.ts';
import { weeklyPayroll } from '../../rules/staff/salaries.ts';
import { getUtcNow } from '../time/utcTime.ts';

type Employee = StaffMember & HiredEmployee;

export const GRADE_COLOR: Readonly<Record<ReputationGrade, string>> = {
  S: '#e74c3c',
  A: '#f39c12',
  B: '#4a90d9',
  C: '#8ba0b8',
};

interface Week {
  readonly loanAmount: number;
  readonly grade: ReputationGrade;
  readonly employees: readonly Employee[];
  readonly officeRent: number;
}

/** Adds up the interest, the salaries and the rent. The fees of the week's flights aren't included. */
export const estimateWeeklyExpense = ({ loanAmount, grade, employees, officeRent }: Week): number => {
  const savedByHr = getAssignedHrSkillValue(employees, 'H0P');
  const salaries = Math.round(weeklyPayroll(employees) * (1 - savedByHr));
  return Math.round(loanAmount * getLoanInterestRate(grade)) + salaries + officeRent;
};

const units = [
  [1_000_000_000, 'B'],
  [1_000_000, 'M'],
] as const;

/** Returns a short text with a minus sign, such as "-12.4K". */
export const formatExpense = (amount: number): string => {
  const [size, letter] = units.find(([unit]) => amount >= unit) ?? [1000, 'K'];
  return `-${(amount / size).toFixed(1)}${letter}`;
};

export const getCountdownToSettlement = (nextSettlementAt: string, nowMs = getUtcNow()): string => {
  const due = Date.parse(nextSettlementAt);
  if (Number.isNaN(due)) return '—';
  const minutes = Math.max(0, Math.floor((due - nowMs) / 60_000));
  if (minutes <= 60) return `${minutes}m`;
  const hours = Math.floor(minutes / 60);
  const days = Math.floor(hours / 24);
  return days > 0 ? `${days}d ${hours % 24}h` : `${hours}h`;
};

/** Returns a text such as "UTC+5.5". */
export const formatUtcOffset = (hours: number): string => `UTC${hours >= 0 ? '+' : ''}${hours}`;

/** Returns how fast the simulator's time runs, such as "x4", or null while that isn't known. */
export const formatSimRate = (rate: number | undefined): string | null => {
  if (rate === undefined || !Number.isFinite(rate) || rate <= 0) return null;
  return `x${rate >= 1 ? Math.round(rate) : rate}`;
};

export const formatUnreadCount = (count: number): string => (count > 99 ? '99+' : String(count));
