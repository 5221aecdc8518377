/** Charges the company its weekly costs: airport fees, rent, salaries and interest. */
import { weeklyOfficeRent } from '../../rules/company/officeUpgrade.ts';
import {
  getLoanInterestRate,
  getReputationGrade,
  reputationAfterChange,
  weeklyReputationChange,
} from '../../rules/company/reputation.ts';
import { calcParkingFee } from '../../rules/fleet/parkingFee.ts';
import type { AirportType } from '../../rules/records/airports.ts';
import type { WeeklySettlement } from '../../rules/records/server/economyCalls.ts';
import { getAssignedHrSkillValue } from '../../rules/staff/assignedHrStaff.ts';
import { calcSalary } from '../../rules/staff/salaries.ts';
import type { EndpointContext } from '../endpointDefinition.ts';
import { staffOf } from '../staff/staffMembers.ts';

const DAY_MS = 86_400_000;
const WEEK_MS = 7 * DAY_MS;

/** Such as "2026-W09": the ISO week, which belongs to the year of its Thursday. */
export const isoWeek = (at: number): string => {
  const day = new Date(at);
  const thursday = at + (4 - (day.getUTCDay() || 7)) * DAY_MS;
  const year = new Date(thursday).getUTCFullYear();
  const week = 1 + Math.floor((thursday - Date.UTC(year, 0, 1)) / WEEK_MS);
  return `${year}-W${String(week).padStart(2, '0')}`;
};

const weeklyCosts = (context: EndpointContext): Omit<WeeklySettlement, 'txn_id' | 'week' | 'total'> => {
  const { game, reference } = context;
  const { economy } = game;
  const staff = staffOf(game, reference);
  const typeOf = (icao: string | null | undefined): AirportType | null =>
    (icao && reference.airports.getByIcao(icao)?.type) || null;
  const tenant = {
    aircraftCount: game.aircraft.length,
    hubType: typeOf(game.company.hub?.icao),
    playerLevel: economy.level,
    h08: getAssignedHrSkillValue(staff, 'H08'),
  };
  const inPost = game.employees.filter(({ role, assigned_aircraft_instance_id, assigned_icao }) =>
    role === 'PILOT' ? assigned_aircraft_instance_id : assigned_icao,
  );
  const salaries = inPost.reduce((sum, { current_rating, grade }) => sum + calcSalary(current_rating, grade), 0);
  const parking = game.aircraft.map(({ aircraft_type_id, location_icao }) =>
    calcParkingFee(reference.aircraft.getById(aircraft_type_id)?.size ?? 'small', typeOf(location_icao), 7),
  );
  return {
    costs: {
      landing_fee: game.airportFees.landing,
      lighting_fee: game.airportFees.lighting,
      parking_fee: parking.reduce((sum, fee) => sum + fee, 0),
      rent_fee: weeklyOfficeRent(game.company.office_level, tenant),
    },
    salary: Math.round(salaries * (1 - getAssignedHrSkillValue(staff, 'H0P'))),
    interest: Math.round(economy.loan_amount * getLoanInterestRate(getReputationGrade(economy.reputation))),
  };
};

/**
 * Charges the weekly costs, or returns null when they aren't due yet. However late the settlement comes, it charges only one
 * week.
 */
export const settleWeek = (context: EndpointContext): WeeklySettlement | null => {
  const { game, now, time } = context;
  const { economy } = game;
  const due = Date.parse(economy.next_settlement_at);
  if (due > now) return null;

  const { costs, salary, interest } = weeklyCosts(context);
  const total = Object.values(costs).reduce((sum, cost) => sum + cost, salary + interest);
  const txn_id = context.book(-total, 'WEEK');
  game.airportFees = { landing: 0, lighting: 0 };
  economy.last_settled_at = time;
  economy.cycle_started_at = time;
  economy.next_settlement_at = new Date(due + WEEK_MS * (1 + Math.floor((now - due) / WEEK_MS))).toISOString();

  // The reply must still contain the old reputation, because the client itself adds this week's change to it.
  context.afterReply(() => {
    const change = weeklyReputationChange({ balance: economy.balance, salaries: salary, hasLoan: economy.loan_amount > 0 });
    economy.reputation = reputationAfterChange(economy.reputation, change);
  });
  return { txn_id, week: isoWeek(due), costs, salary, interest, total };
};
