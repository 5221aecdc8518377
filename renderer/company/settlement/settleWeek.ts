/** Once a week the server takes what the company owes. What follows from it here: receipt, books, mail and moods. */
import type { WeeklySettlement } from '../../../rules/records/server/economyCalls.ts';
import { applyLoyaltyPenalty, applyWeeklyLoyalty } from '../../../rules/staff/loyalty.ts';
import type { StaffRecord } from '../../employees/employeeRecord.ts';
import { useStaffStore } from '../../employees/staffStore.ts';
import { getUtcNow } from '../../hub/clock/utcTime.ts';
import { triggerCloudSaveUpload } from '../../state/cloudSaveUpload.ts';
import { gameProgressStorage } from '../../state/gameProgressStorage.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { writeSave } from '../../state/saveAccess.ts';
import { grouped } from '../../texts/amounts.ts';
import { fill, t } from '../../texts/texts.ts';
import { addWeeklySettlementNotice, type SettlementLines } from './settlementNotices.ts';

export interface SettlementOutcome {
  /** The server answered, and there is nothing more to ask. */
  readonly confirmed: boolean;
  readonly retryable: boolean;
}

type Loyalties = Parameters<Window['v1API']['settleWeek']>[0];

/** How loyal the staff is, only the game itself knows. */
export const currentWeeklySettlementLoyalties = (): NonNullable<Loyalties> =>
  useStaffStore
    .getState()
    .employees.flatMap(({ server_instance_id: instance_id, loyalty }) => (instance_id ? { instance_id, loyalty } : []));

const settlementLines = ({ costs, salary, interest, total }: WeeklySettlement): SettlementLines => ({
  landingFee: costs.landing_fee,
  lightingFee: costs.lighting_fee,
  parkingFee: costs.parking_fee,
  rentFee: costs.rent_fee,
  ...{ salary, interest, total },
});

const lineTotal = ({ total: _, ...lines }: SettlementLines): number =>
  Object.values(lines).reduce((sum, amount) => sum + amount, 0);

const linesAgreeWithTotal = (lines: SettlementLines): boolean => lineTotal(lines) === lines.total;

const changeStaff = (change: (staff: readonly StaffRecord[]) => readonly StaffRecord[]): void => {
  const { employees } = useStaffStore.getState();
  const after = change(employees);
  useStaffStore.setState({ employees: after });
  for (const { hired_id, loyalty, last_paid_date, isSample } of after) {
    if (!isSample) writeSave((save) => save.upsertEmployee({ hired_id, loyalty, last_paid_date: last_paid_date ?? '' }));
  }
};

/** Who isn't paid remembers it, and so does the town when there is a loan too. */
const feelTheWeek = (balance: number, salary: number, hadLoan: boolean, settledDate: string): void => {
  const { addReputation } = usePlayerStore.getState();
  if (balance < 0) {
    if (hadLoan) addReputation(-5);
    changeStaff((staff) => applyWeeklyLoyalty(applyLoyaltyPenalty(staff, -10), false));
    return;
  }
  changeStaff((staff) => applyWeeklyLoyalty(staff, true).map((employee) => ({ ...employee, last_paid_date: settledDate })));
  if (salary > 0) addReputation(1);
};

const describeLines = (lines: SettlementLines, settledDate: string): string => {
  const parts = [
    [t('cp_tx_interest'), lines.interest],
    [t('cp_tx_salary'), lines.salary],
    [t('cp_tx_landing'), lines.landingFee],
    [t('cp_tx_lighting'), lines.lightingFee],
    [t('cp_tx_parking'), lines.parkingFee],
    [t('cp_tx_rent'), lines.rentFee],
  ] as const;
  return `(${settledDate.slice(5)})|${parts.map(([name, amount]) => `${name} -$${grouped(amount)}`).join(' · ')}`;
};

const writeMail = (lines: SettlementLines) =>
  window.emailsAPI.add({
    type: 'SETTLEMENT',
    from_name: t('app_email_settle_from'),
    subject: t('app_email_settle_subject'),
    body: fill(t('app_email_settle_body'), {
      landing: grouped(lines.landingFee),
      lighting: grouped(lines.lightingFee),
      parking: grouped(lines.parkingFee),
      rent: grouped(lines.rentFee),
      salary: grouped(lines.salary),
      interest: grouped(lines.interest),
      total: grouped(lines.total),
    }),
    auto_delete: 0,
    delete_trigger: null,
    related_icao: null,
  });

/** The week is paid for, whatever can't be written down about it. */
const attempt = async (what: string, work: () => unknown): Promise<void> => {
  try {
    await work();
  } catch (error) {
    console.error(`[Settlement] ${what} failed`, error);
  }
};

export const doWeeklySettlement = async (loyalties: Loyalties): Promise<SettlementOutcome> => {
  const hadLoan = usePlayerStore.getState().loanAmount > 0;
  const settledDate = new Date(getUtcNow()).toISOString().slice(0, 10);
  const epoch = gameProgressStorage.getEpoch();
  const answer = await window.v1API.settleWeek(loyalties);
  if (!answer.ok) return { confirmed: false, retryable: answer.retryable };

  const { economy } = answer.data;
  usePlayerStore.getState().applyServerEconomy(economy);
  const done = { confirmed: true, retryable: false };
  if (!answer.data.settled) return done;
  const { settlement } = answer.data;
  const { txn_id, week } = settlement;
  const { balance } = economy;
  const lines = settlementLines(settlement);
  if (!linesAgreeWithTotal(lines)) console.error('[Settlement] the lines and the total differ', lines);

  const { landingFee, lightingFee, parkingFee, rentFee, salary, interest, total } = lines;
  const settledAt = economy.last_settled_at ?? new Date(getUtcNow()).toISOString();
  await attempt('notice storage', () =>
    addWeeklySettlementNotice({ ...lines, balance, id: txn_id || week, week, settledAt }, epoch),
  );
  const fees = { landing_fee: landingFee, lighting_fee: lightingFee, parking_fee: parkingFee, rent_fee: rentFee };
  const settled_at = new Date().toISOString();
  await attempt('history', () => window.flightLogAPI.addSettlement({ interest, salary, ...fees, total, settled_at }));
  feelTheWeek(balance, salary, hadLoan, settledDate);
  // The main process has booked the money under the same key.
  const source_key = txn_id ? `txn:${txn_id}` : answer.requestId ? `request:${answer.requestId}` : null;
  const description = describeLines(lines, settledDate);
  const booked = { source_key, type: 'SETTLEMENT', amount: -total, balance_after: balance, description, created_at: settled_at };
  await attempt('cash book', () => window.flightLogAPI.addTransaction(booked));
  await attempt('mail', () => writeMail(lines));
  window.dispatchEvent(new Event('wl:email-added'));
  triggerCloudSaveUpload();
  return done;
};
