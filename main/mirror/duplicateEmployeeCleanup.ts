/** Deletes the duplicates of employees whom an old save holds twice. */
import type { Database } from 'better-sqlite3';
import type { ServerEmployee } from '../../rules/records/server/company.ts';
import type { HiredEmployeeRow } from '../../rules/records/staff.ts';

interface DuplicateEmployee {
  readonly duplicateHiredId: number;
  readonly canonicalHiredId: number;
}

/** Finds employees whom the save holds twice. `serverEmployees` must be the company's whole staff. */
export const planAtomicEmployeeCleanup = (
  serverEmployees: readonly ServerEmployee[],
  localRows: readonly Pick<HiredEmployeeRow, 'hired_id' | 'employee_id' | 'server_instance_id'>[],
): DuplicateEmployee[] => {
  const contracted = serverEmployees.filter(({ contract_status }) => contract_status === 'CONTRACTED');
  return contracted.flatMap(({ instance_id, employee_type_id, local_id }) => {
    if (contracted.filter((other) => other.employee_type_id === employee_type_id).length > 1) return [];
    const rows = localRows.filter(({ employee_id }) => employee_id === employee_type_id);
    const linked = rows.filter(({ server_instance_id }) => server_instance_id === instance_id).map(({ hired_id }) => hired_id);
    if (linked.length === 0) return [];
    const canonicalHiredId = linked.find((id) => id === local_id) ?? Math.min(...linked);
    return rows.flatMap(({ hired_id }) =>
      hired_id === canonicalHiredId ? [] : [{ duplicateHiredId: hired_id, canonicalHiredId }],
    );
  });
};

/** Moves the missions of each duplicate to the employee's other row, and deletes the duplicate. */
export const applyAtomicEmployeeCleanup = (db: Database, duplicates: readonly DuplicateEmployee[]): void => {
  const inherit = ['pilot_hired_id', 'copilot_hired_id', 'd02_hired_id'].map((column) =>
    db.prepare(`UPDATE ai_missions SET ${column} = @canonicalHiredId WHERE ${column} = @duplicateHiredId`),
  );
  const remove = db.prepare('DELETE FROM hired_employees WHERE hired_id = @duplicateHiredId');
  for (const duplicate of duplicates) for (const statement of [...inherit, remove]) statement.run(duplicate);
};
