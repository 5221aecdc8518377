/** Finds the employee who signs a mail. */
import type { Database } from 'better-sqlite3';
import type { Language } from '../../../rules/records/columnTypes.ts';
import type { HiredEmployeeRow } from '../../../rules/records/staff.ts';

/** Returns the employee's Japanese name from the catalogue, or null when the catalogue has none. */
export type FindJapaneseName = (employeeId: string) => string | null;

const senderQueries = {
  hrStaff: `role = 'HR' AND status = 'ASSIGNED' ORDER BY hired_id`,
  bestMechanic: `role = 'MECHANIC' AND status = 'ASSIGNED'
    ORDER BY CASE grade WHEN 'SSR' THEN 4 WHEN 'SR' THEN 3 WHEN 'R' THEN 2 WHEN 'C' THEN 1 ELSE 0 END DESC,
      current_level DESC, hired_id`,
  /** A mechanic at the given airport, on duty or not. */
  mechanicAt: `role = 'MECHANIC' AND assigned_icao = ? ORDER BY hired_id`,
  /** The captain of the autonomous mission with the given `server_session_id`. */
  captainOf: 'hired_id = (SELECT pilot_hired_id FROM ai_missions WHERE server_session_id = ?)',
} as const;

/** Returns the sender's name in this language, or else in another one. Returns an empty string when there is no such employee. */
export const findSenderName = (
  db: Database,
  sender: keyof typeof senderQueries,
  language: Language,
  japaneseName: FindJapaneseName,
  ...asked: string[]
): string => {
  const employee = db
    .prepare<string[], Pick<HiredEmployeeRow, 'employee_id' | 'name' | 'name_kr'>>(
      `SELECT employee_id, name, name_kr FROM hired_employees WHERE ${senderQueries[sender]}`,
    )
    .get(...asked);
  if (!employee) return '';
  const { employee_id, name, name_kr } = employee;
  const ownName = { ko: () => name_kr, en: () => name, ja: () => japaneseName(employee_id) }[language]();
  return ownName || name || name_kr || japaneseName(employee_id) || '';
};
