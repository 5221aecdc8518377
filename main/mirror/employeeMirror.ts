/** Adds the server's employees to the save, or updates those whom the save already has. */
import type { Database } from 'better-sqlite3';
import type { ReferenceQueries } from '../../reference/referenceQueries.ts';
import type { ServerEmployee } from '../../rules/records/server/company.ts';
import type { HiredEmployeeRow, MasterEmployee } from '../../rules/records/staff.ts';
import type { ServerMs } from '../../rules/times.ts';
import { rebuildSkillsFromMaster } from '../save/staffSkillsFromCatalogue.ts';
import { applyAtomicEmployeeCleanup, planAtomicEmployeeCleanup } from './duplicateEmployeeCleanup.ts';
import { type ColumnsToWrite, insertMirrorRow } from './mirrorRows.ts';
import { commitMovementProjection } from './writeMovementIntoSave.ts';

type EmployeeIds = Pick<HiredEmployeeRow, 'hired_id' | 'employee_id' | 'server_instance_id'>;

interface EmployeeMirrorPlan {
  /** The new rows, with the basic columns only. The other columns are written later, in the same way as for known employees. */
  readonly insert: readonly ColumnsToWrite<'hired_employees'>[];
  /** The server's ids of employees whom the save already holds. */
  readonly update: readonly string[];
  /** Employees whom the save already holds, but without the server's id. */
  readonly relinkDeferred: readonly { readonly hiredId: number; readonly instanceId: string }[];
  /** The ids of employee types that the catalogue lacks. */
  readonly unknownTemplate: readonly string[];
}

/** Compares the server's employees with the save. New employees without a contract aren't added. */
export const planEmployeeMirror = (
  servers: readonly ServerEmployee[],
  local: readonly EmployeeIds[],
  template: (typeId: string) => MasterEmployee | null,
): EmployeeMirrorPlan => {
  const linked = new Set(local.map(({ server_instance_id }) => server_instance_id));
  const unlinked = new Map(local.filter((row) => !row.server_instance_id).map((row) => [row.hired_id, row.employee_id]));
  const plan = {
    insert: [] as ColumnsToWrite<'hired_employees'>[],
    update: [] as string[],
    relinkDeferred: [] as EmployeeMirrorPlan['relinkDeferred'][number][],
    unknownTemplate: [] as string[],
  };
  const seen = new Set<string>();
  for (const server of servers) {
    const { instance_id: instanceId, local_id: hiredId, employee_type_id: typeId } = server;
    if (seen.has(instanceId)) continue;
    seen.add(instanceId);
    if (linked.has(instanceId)) plan.update.push(instanceId);
    // The local id alone isn't enough: in a new save, it can belong to a different employee than on the server. So the employee
    // types must match, too.
    else if (hiredId !== null && unlinked.get(hiredId) === typeId) plan.relinkDeferred.push({ hiredId, instanceId });
    else if (server.contract_status === 'CONTRACTED') {
      const known = template(typeId);
      if (known) plan.insert.push(newRow(server, known));
      else plan.unknownTemplate.push(typeId);
    }
  }
  return plan;
};

const newRow = (server: ServerEmployee, known: MasterEmployee): ColumnsToWrite<'hired_employees'> => ({
  server_instance_id: server.instance_id,
  employee_id: server.employee_type_id,
  role: server.role,
  // The column can't be null.
  current_rating: server.current_rating ?? ((known.init_rating ?? '') as HiredEmployeeRow['current_rating']),
  hired_at: server.acquired_at,
  total_flight_hours: server.total_flight_hours,
  mission_count: server.mission_count,
  loyalty: server.loyalty ?? undefined,
  name: known.name,
  name_kr: known.name_kr,
  nationality: known.nationality,
  gender: known.gender ?? 'M',
  image_file: known.image_file,
  init_rating: known.init_rating as HiredEmployeeRow['init_rating'],
  skills: '[]',
});

/** To be called inside a transaction. `completeRoster` is true when `servers` holds the whole staff. */
export const applyEmployeeMirror = (
  db: Database,
  services: { readonly reference: Pick<ReferenceQueries, 'employees'>; readonly now: ServerMs },
  servers: readonly ServerEmployee[],
  completeRoster = false,
): { readonly inserted: number; readonly updated: number; readonly removed: number } => {
  const { employees: catalogue } = services.reference;
  // If damage has changed an employee's `employee_id`, the row names somebody else. It is deleted, and added again below. That
  // needs the catalogue, so a row stays if the catalogue lacks the type, or the reply doesn't name it.
  const remove = db.prepare('DELETE FROM hired_employees WHERE server_instance_id = ? AND employee_id IS NOT ?');
  for (const { instance_id, employee_type_id } of servers) {
    if (catalogue.getById(employee_type_id)) remove.run(instance_id, employee_type_id);
  }
  const selectIds = db.prepare<[], EmployeeIds>('SELECT hired_id, employee_id, server_instance_id FROM hired_employees');
  const plan = planEmployeeMirror(servers, selectIds.all(), catalogue.getById);
  for (const row of plan.insert) insertMirrorRow(db, 'hired_employees', row);
  const link = db.prepare(
    "UPDATE hired_employees SET server_instance_id = ? WHERE hired_id = ? AND COALESCE(server_instance_id, '') = ''",
  );
  for (const { hiredId, instanceId } of plan.relinkDeferred) link.run(instanceId, hiredId);
  if (plan.unknownTemplate.length > 0) console.warn('[employee:mirror] The catalogue lacks', plan.unknownTemplate.join(', '));

  const contracted = servers.filter(({ contract_status }) => contract_status === 'CONTRACTED');
  commitMovementProjection(db, { employees: contracted }, services.now);
  // Duplicates can only be found in the whole staff, but most replies name only a few employees.
  const duplicates = completeRoster ? planAtomicEmployeeCleanup(servers, selectIds.all()) : [];
  applyAtomicEmployeeCleanup(db, duplicates);
  writeSkills(db, services.reference, contracted);
  return { inserted: plan.insert.length, updated: plan.update.length, removed: duplicates.length };
};

const writeSkills = (db: Database, catalogue: Pick<ReferenceQueries, 'employees'>, servers: readonly ServerEmployee[]): void => {
  const named = new Set<string | null>(servers.map(({ instance_id }) => instance_id));
  const write = db.prepare('UPDATE hired_employees SET skills = ? WHERE hired_id = ?');
  for (const row of db.prepare<[], HiredEmployeeRow>('SELECT * FROM hired_employees').all()) {
    if (!named.has(row.server_instance_id)) continue;
    const skills = rebuildSkillsFromMaster(catalogue, row);
    if (skills !== row.skills) write.run(skills, row.hired_id);
  }
};
