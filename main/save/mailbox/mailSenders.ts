/** Which of the company's people signs a mail. */
import type { Database } from 'better-sqlite3';
import type { Language } from '../../../rules/records/columns.ts';
import type { HiredEmployeeRow } from '../../../rules/records/staff.ts';

/** Only the catalogue knows Japanese names. */
export type JapaneseName = (employeeId: string) => string | null;

const senderQueries = {
  hrStaff: `role = 'HR' AND status = 'ASSIGNED' ORDER BY hired_id`,
  bestMechanic: `role = 'MECHANIC' AND status = 'ASSIGNED'
    ORDER BY CASE grade WHEN 'SSR' THEN 4 WHEN 'SR' THEN 3 WHEN 'R' THEN 2 WHEN 'C' THEN 1 ELSE 0 END DESC,
      current_level DESC, hired_id`,
  /** Of the airport that is asked for, on duty or not. */
  mechanicAt: `role = 'MECHANIC' AND assigned_icao = ? ORDER BY hired_id`,
  /** Of the autonomous mission that the server knows by this session. */
  captainOf: 'hired_id = (SELECT pilot_hired_id FROM ai_missions WHERE server_session_id = ?)',
} as const;

/** The name as the language writes it, else another that the employee has. Empty when there is nobody. */
export const findSenderName = (
  db: Database,
  sender: keyof typeof senderQueries,
  language: Language,
  japaneseName: JapaneseName,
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
