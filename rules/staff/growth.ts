/** Experience, levels and flight hours of the staff. */
import type { FlightCategory } from '../records/mission.ts';
import type { HiredEmployee } from '../records/staff.ts';
import { EMPLOYEE_EXP, MAX_LEVEL, riseInLevel } from './levels.ts';
import { getUnlockedRating } from './ratings.ts';

/** A share of what the player earned, the employee's own work, or the inspection of a bought aircraft. */
export type EmployeeXpSource = 'FROM_USER' | 'OWN_ACTIVITY' | 'AIRCRAFT_PURCHASE_INSPECTION';

interface XpGrant {
  readonly amount: number;
  readonly source?: EmployeeXpSource;
  /** No employee rises above the player. */
  readonly playerLevel: number;
  /** The company's value of H04; 0 when the amount already holds it. */
  readonly hrBonus: number;
}

type GrowingEmployee = Pick<HiredEmployee, 'role' | 'current_level' | 'current_xp' | 'current_rating' | 'init_rating'>;

interface Growth<Employee> {
  readonly employee: Employee;
  /** Experience that the player gains from it. */
  readonly playerXp: number;
}

export const addEmployeeXp = <Employee extends GrowingEmployee>(
  employee: Employee,
  { amount, source = 'FROM_USER', playerLevel, hrBonus }: XpGrant,
): Growth<Employee> => {
  const cap = Math.min(MAX_LEVEL, playerLevel);
  const gained = Math.round(amount * (1 + hrBonus));
  const before = { level: employee.current_level, xp: employee.current_xp + gained };
  const { level, xp } = riseInLevel(EMPLOYEE_EXP, before, cap);
  const current_rating =
    employee.role === 'MECHANIC' && employee.init_rating
      ? getUnlockedRating(employee.init_rating, level, 'MECHANIC')
      : employee.current_rating;
  return {
    employee: { ...employee, current_level: level, current_xp: xp, current_rating },
    playerXp: source === 'OWN_ACTIVITY' && level < cap ? Math.round(amount * 0.1) : 0,
  };
};

interface PilotFlight {
  readonly hours: number;
  readonly departureWeather: FlightCategory | null;
  readonly arrivalWeather: FlightCategory | null;
  /** 1 for the captain, 0.7 for the copilot. */
  readonly ratio: number;
}

const weatherXp = (weather: FlightCategory | null): number => {
  if (weather === 'LIFR') return 10;
  return weather === 'IFR' ? 5 : 0;
};

/** Before the HR bonus. */
export const pilotFlightXp = ({ hours, departureWeather, arrivalWeather, ratio }: PilotFlight): number =>
  Math.round((12 + 10 * hours + weatherXp(departureWeather) + weatherXp(arrivalWeather)) * ratio);

type FlyingEmployee = Pick<HiredEmployee, 'total_flight_hours' | 'mission_count'>;

/** Hours and missions rise together: screens show them as one figure. */
const countFlight = <Employee extends FlyingEmployee>(employee: Employee, hours: number): Employee => ({
  ...employee,
  total_flight_hours: employee.total_flight_hours + hours,
  mission_count: employee.mission_count + 1,
});

/** For a flight that brings no experience. */
export const addEmployeeFlightHours = <Employee extends FlyingEmployee>(employee: Employee, hours: number): Employee =>
  Number.isFinite(hours) && hours > 0 ? countFlight(employee, hours) : employee;

export const grantPilotFlightXp = <Employee extends GrowingEmployee & FlyingEmployee>(
  pilot: Employee,
  flight: PilotFlight,
  company: Pick<XpGrant, 'playerLevel' | 'hrBonus'>,
): Growth<Employee> =>
  addEmployeeXp(countFlight(pilot, flight.hours), { ...company, amount: pilotFlightXp(flight), source: 'OWN_ACTIVITY' });
