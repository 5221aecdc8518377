/** Replaces the server's ids in the descriptions of the cash ledger by names. */
import type { Database } from 'better-sqlite3';
import type { OwnedAircraftRow } from '../../../rules/records/aircraft.ts';
import { type HiredEmployeeRow, pilotLicenceRatings } from '../../../rules/records/staff.ts';
import { numberOrTextAsText } from '../../readUntypedValues.ts';

/** Returns the name of the aircraft or employee with this server id, or an empty string when the name is unknown. */
export type AircraftOrStaffNameReader = (instanceId: string) => string;

interface Described {
  readonly type: string;
  readonly description: string | null;
}

const entityOf: Readonly<Record<string, 'aircraft' | 'employee'>> = {
  MAINTENANCE: 'aircraft',
  MAINTENANCE_REFUND: 'aircraft',
  AIRCRAFT_SELL: 'aircraft',
  AIRCRAFT_LEASE_RENEWAL: 'aircraft',
  HIRE_CONTRACT: 'employee',
  EMPLOYEE_ENHANCE: 'employee',
  EMPLOYEE_BONUS: 'employee',
  EMPLOYEE_SKILL_REROLL: 'employee',
};

const UUID = /^[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}$/i;

/** Returns the row as the list of transactions shows it. */
export const displayCashHistory = <Row extends Described>(
  row: Row,
  resolveAircraft: AircraftOrStaffNameReader,
  resolveEmployee: AircraftOrStaffNameReader,
  language: string,
): Row => {
  if (row.type !== 'CHECK_RIDE_FEE') return describeCashEntity(row, resolveAircraft, resolveEmployee);
  const rating = ratingName(row.description);
  if (!rating) return row;
  const typeRating = language === 'ko' ? '기종 한정 자격' : language === 'ja' ? '型式限定資格' : 'Type Rating';
  return { ...row, description: `${rating} ${typeRating}` };
};

/** Replaces the id at the start of a description by a name, or by an empty string when the name is unknown. */
export const describeCashEntity = <Row extends Described>(
  row: Row,
  resolveAircraft: AircraftOrStaffNameReader,
  resolveEmployee: AircraftOrStaffNameReader,
): Row => {
  const [id = '', ...details] = (row.description ?? '').split('|').map((part) => part.trim());
  const entity = entityOf[row.type];
  if (!entity || !UUID.test(id)) return row;
  const name = findAircraftOrStaffName(entity === 'aircraft' ? resolveAircraft : resolveEmployee, id);
  return { ...row, description: [name, ...details].join(' | ') };
};

export const findAircraftOrStaffName = (resolve: AircraftOrStaffNameReader, instanceId: string): string => {
  try {
    return resolve(instanceId);
  } catch {
    // If the name can't be read now, it can still be found later, because the ledger keeps the id.
    return '';
  }
};

/**
 * Converts the index of a rating in `pilotLicenceRatings` to its name. The name of a rating is returned unchanged. Anything else
 * becomes an empty string.
 */
export const ratingName = (value: unknown): string => {
  const given = numberOrTextAsText(value).trim();
  return pilotLicenceRatings.find((name, place) => given === name || given === String(place)) ?? '';
};

/** Returns the name and registration of an aircraft. `db` is the game state. */
export const resolveLeaseAircraftDescription = (db: Database, instanceId: string): string => {
  const aircraft = db
    .prepare<[string], Pick<OwnedAircraftRow, 'name' | 'short_name' | 'registration' | 'reg'>>(
      'SELECT name, short_name, registration, reg FROM owned_aircraft WHERE server_instance_id = ?',
    )
    .get(instanceId);
  return [aircraft?.name || aircraft?.short_name, aircraft?.registration || aircraft?.reg].filter(Boolean).join(' · ');
};

/** Returns an employee's name in this language. `db` is the game state, and Japanese names come from the catalogue. */
export const resolveCashEmployeeDescription = (
  db: Database,
  instanceId: string,
  language: string,
  japaneseName: (employeeId: string) => string | null,
): string => {
  const employee = db
    .prepare<[string], Pick<HiredEmployeeRow, 'employee_id' | 'name' | 'name_kr'>>(
      'SELECT employee_id, name, name_kr FROM hired_employees WHERE server_instance_id = ?',
    )
    .get(instanceId);
  if (!employee) return '';
  const { employee_id, name, name_kr } = employee;
  if (language === 'en') return name;
  return (language === 'ja' && japaneseName(employee_id)) || name_kr || name;
};
