/** Computes the experience, levels and flight hours of the staff. */
import type { FlightCategory } from '../records/mission.ts';
import type { HiredEmployee } from '../records/staff.ts';
import { EMPLOYEE_EXP, MAX_LEVEL, raiseLevel } from './experiencePerLevel.ts';
import { earnedRating } from './licenceRatings.ts';

/** Where the experience comes from: the player's flight, or the employee's own work. */
type EmployeeXpSource = 'FROM_USER' | 'OWN_ACTIVITY';

interface XpGrant {
  readonly amount: number;
  readonly source?: EmployeeXpSource;
  /** The player's level, which is also the highest that an employee can reach. */
  readonly playerLevel: number;
  /** The fraction by which the HR staff's skill H04 raises the experience. 0 when `amount` already includes this bonus. */
  readonly hrBonus: number;
}

type GrowingEmployee = Pick<HiredEmployee, 'role' | 'current_level' | 'current_xp' | 'current_rating' | 'init_rating'>;

interface Growth<Employee> {
  readonly employee: Employee;
  /** The experience that the player gains from the employee's work. */
  readonly playerXp: number;
}

export const addEmployeeXp = <Employee extends GrowingEmployee>(
  employee: Employee,
  { amount, source = 'FROM_USER', playerLevel, hrBonus }: XpGrant,
): Growth<Employee> => {
  const cap = Math.min(MAX_LEVEL, playerLevel);
  const gained = Math.round(amount * (1 + hrBonus));
  const before = { level: employee.current_level, xp: employee.current_xp + gained };
  const { level: current_level, xp: current_xp } = raiseLevel(EMPLOYEE_EXP, before, cap);
  const current_rating = earnedRating({ ...employee, current_level });
  return {
    employee: { ...employee, current_level, current_xp, current_rating },
    playerXp: source === 'OWN_ACTIVITY' ? playerShare(amount, current_level, cap) : 0,
  };
};

/**
 * Returns the experience that the player gains from an employee's own work: a tenth of what the employee gains, until the
 * employee has reached the player's level.
 */
const playerShare = (amount: number, level: number, cap: number): number => (level < cap ? Math.round(amount * 0.1) : 0);

interface PilotFlight {
  readonly hours: number;
  readonly departureWeather: FlightCategory | null;
  readonly arrivalWeather: FlightCategory | null;
  /** 1 for the captain, `COPILOT_XP_SHARE` for the copilot. */
  readonly ratio: number;
}

export const COPILOT_XP_SHARE = 0.7;

const weatherXp = (weather: FlightCategory | null): number => {
  if (weather === 'LIFR') return 10;
  return weather === 'IFR' ? 5 : 0;
};

/** Returns the experience for the flight, without the HR bonus. */
export const pilotFlightXp = ({ hours, departureWeather, arrivalWeather, ratio }: PilotFlight): number =>
  Math.round((12 + 10 * hours + weatherXp(departureWeather) + weatherXp(arrivalWeather)) * ratio);

type FlyingEmployee = Pick<HiredEmployee, 'total_flight_hours' | 'mission_count'>;

/** Hours and missions must always rise together, because the staff screen shows them side by side. */
const countFlight = <Employee extends FlyingEmployee>(employee: Employee, hours: number): Employee => ({
  ...employee,
  total_flight_hours: employee.total_flight_hours + hours,
  mission_count: employee.mission_count + 1,
});

/** Adds a flight to the employee's hours and missions, but no experience. */
export const addEmployeeFlightHours = <Employee extends FlyingEmployee>(employee: Employee, hours: number): Employee =>
  Number.isFinite(hours) && hours > 0 ? countFlight(employee, hours) : employee;

export const grantPilotFlightXp = <Employee extends GrowingEmployee & FlyingEmployee>(
  pilot: Employee,
  flight: PilotFlight,
  company: Pick<XpGrant, 'playerLevel' | 'hrBonus'>,
): Growth<Employee> =>
  addEmployeeXp(countFlight(pilot, flight.hours), { ...company, amount: pilotFlightXp(flight), source: 'OWN_ACTIVITY' });

export interface PlayersFlight extends Omit<PilotFlight, 'ratio'> {
  /**
   * The experience for the mission. It includes the player's experience booster, but not the bonus from the HR staff's skill H04.
   */
  readonly missionXp: number;
  /** The experience that the player gained by the flight. */
  readonly playerXp: number;
}

/** Returns the experience that an employee gains by their own work while the player flies. */
const ownWorkXp = ({ role, status }: Pick<HiredEmployee, 'role' | 'status'>, staffCount: number): number => {
  if (status !== 'ASSIGNED') return 0;
  return { DISPATCHER: 7, HR: Math.max(1, staffCount), MECHANIC: 8, PILOT: 0 }[role];
};

/**
 * Returns the staff after a flight of the player, and what the player gains from the staff's work. `playerLevel` is the player's
 * level after the flight.
 */
export const grantStaffXpForPlayerFlight = <Employee extends GrowingEmployee & Pick<HiredEmployee, 'status'>>(
  staff: readonly Employee[],
  copilot: Employee | null | undefined,
  { missionXp, playerXp, ...flight }: PlayersFlight,
  company: Pick<XpGrant, 'playerLevel' | 'hrBonus'>,
): { readonly staff: readonly Employee[]; readonly playerXp: number } => {
  const { playerLevel } = company;
  const growths = staff.map((employee): Growth<Employee> => {
    if (employee === copilot) {
      // `hrBonus` is 0 here, because `playerXp` already includes the bonus.
      const learnt = addEmployeeXp(employee, {
        amount: Math.round(playerXp * COPILOT_XP_SHARE),
        playerLevel,
        hrBonus: 0,
      }).employee;
      const work = pilotFlightXp({ ...flight, ratio: 1 });
      return { employee: learnt, playerXp: playerShare(work, learnt.current_level, Math.min(MAX_LEVEL, playerLevel)) };
    }
    const taught = addEmployeeXp(employee, { ...company, amount: Math.max(1, Math.round(missionXp / 10)) }).employee;
    const amount = ownWorkXp(employee, staff.length);
    return amount > 0 ? addEmployeeXp(taught, { ...company, amount, source: 'OWN_ACTIVITY' }) : { employee: taught, playerXp: 0 };
  });
  return { staff: growths.map(({ employee }) => employee), playerXp: growths.reduce((sum, growth) => sum + growth.playerXp, 0) };
};
