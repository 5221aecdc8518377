/** Gives a company without HR staff one HR employee, because somebody must always look after its staff. */
import type { Database } from 'better-sqlite3';

const fallbackEmployee = 'HRM005';

export const seedFallbackYuiIfMissing = (db: Database, masterEmployees: Database, today: string): void => {
  if (db.prepare("SELECT 1 FROM hired_employees WHERE role = 'HR'").get()) return;
  const employee = masterEmployees
    .prepare('SELECT name, name_kr, role, grade, nationality, gender, image_file FROM employees WHERE id = ?')
    .get(fallbackEmployee);
  if (!employee) return;
  const hub = db.prepare<[], string>('SELECT icao FROM hubs ORDER BY rowid LIMIT 1').pluck().get() ?? null;
  db.prepare(
    `INSERT INTO hired_employees (employee_id, name, name_kr, role, grade, nationality, gender, image_file, current_rating,
       current_level, current_xp, status, loyalty, hired_at, last_paid_date, assigned_icao, location_icao)
     VALUES (@id, @name, @name_kr, @role, @grade, COALESCE(@nationality, ''), COALESCE(@gender, 'F'), @image_file, '',
       1, 0, 'ASSIGNED', 90, @today, @today, COALESCE(@hub, 'RKSI'), @hub)`,
  ).run({ ...employee, id: fallbackEmployee, today, hub });
};
