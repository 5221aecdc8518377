/** Uploads the staff of a company that the server doesn't know, and stores the ids that the server returns. */
import type { Database } from 'better-sqlite3';
import type { PageCallHandlers } from '../../bridge/pageApis.ts';
import type { EmployeeImportedFromSave } from '../../rules/records/server/accountCalls.ts';
import type { HiredEmployeeRow } from '../../rules/records/staff.ts';
import { isNumber, textOrEmpty } from '../readUntypedValues.ts';
import type { V1Caller } from '../serverLink/v1Caller.ts';
import type { SharedServices } from '../services/sharedServices.ts';

interface StaffUploadServices extends Pick<SharedServices, 'save'> {
  readonly v1Caller: Pick<V1Caller, 'mutate'>;
}

/** Sends the staff to the server. To complete the import, `createAssignmentSync` then sends where they work. */
export const createStaffUploadHandlers = ({ v1Caller, save }: StaffUploadServices) =>
  ({
    'v1:employee-import': async () => {
      const result = await v1Caller.mutate(
        'importEmployees',
        { employees: readUnlinked(save.getGameStateDb()) },
        'import-employees',
      );
      if (result.ok) {
        const known = result.data.imported.filter(
          ({ local_id, instance_id }) => isNumber(local_id) && typeof instance_id === 'string',
        );
        linkEmployees(save.getGameStateDb(), known);
      }
      return result;
    },
  }) satisfies Partial<PageCallHandlers>;

/** Stores the server's ids of all employees, or of none if one fails. */
const linkEmployees = (db: Database, links: readonly { readonly local_id: number; readonly instance_id: string }[]): void => {
  const link = db.prepare('UPDATE hired_employees SET server_instance_id = @instance_id WHERE hired_id = @local_id');
  db.transaction(() => {
    for (const each of links) link.run(each);
  })();
};

/** Throws when the save can't be read: without its staff, the company must not be imported. */
const readUnlinked = (db: Database): EmployeeImportedFromSave[] => {
  const unlinked = db
    .prepare<[], HiredEmployeeRow>("SELECT * FROM hired_employees WHERE COALESCE(server_instance_id, '') = '' ORDER BY hired_id")
    .all();
  // The server accepts each person only once, so only the first row of a person is sent.
  const ids = unlinked.map(({ employee_id }) => employee_id);
  return unlinked
    .filter(({ employee_id }, row) => textOrEmpty(employee_id) && ids.indexOf(employee_id) === row)
    .map(toImportPayload);
};

const within = (value: unknown, lowest: number, highest: number, missing: number): number =>
  isNumber(value) ? Math.min(highest, Math.max(lowest, Math.trunc(value))) : missing;

const toImportPayload = (employee: HiredEmployeeRow): EmployeeImportedFromSave => ({
  local_id: employee.hired_id,
  employee_type_id: employee.employee_id,
  dup_cards: within(employee.dup_cards, 0, Number.MAX_SAFE_INTEGER, 0),
  enhancement_tier: within(employee.enhancement_tier, 0, 4, 0),
  current_level: within(employee.current_level, 1, 50, 1),
  current_rating: typeof employee.current_rating === 'string' ? employee.current_rating || null : null,
  status: ['ASSIGNED', 'STRIKE'].includes(employee.status) ? employee.status : 'UNASSIGNED',
  loyalty: within(employee.loyalty, 0, 100, 80),
});
