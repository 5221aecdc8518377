/** Tells the server where the imported staff of an older save works. The import is complete only after that. */
import type { PageCallHandlers } from '../../bridge/pageApis.ts';
import type { ServerEmployee } from '../../rules/records/server/company.ts';
import type { HiredEmployeeRow } from '../../rules/records/staff.ts';
import type { EconomyMirror } from '../mirror/economyMirror.ts';
import { type LocalIdsByServerId, readAircraftLocalIds } from '../mirror/localIdsOfAircraftAndStaff.ts';
import type { RequestJournal } from '../serverLink/requestJournal.ts';
import { type MutationBody, V1_MUTATIONS } from '../serverLink/serverCalls.ts';
import type { V1Caller } from '../serverLink/v1Caller.ts';
import { wishIdBuilders } from '../serverLink/wishIdBuilders.ts';
import type { SharedServices } from '../services/sharedServices.ts';

type Placement = MutationBody<'employeeAssign'>;

export type PlacedEmployee = Pick<
  HiredEmployeeRow,
  'server_instance_id' | 'role' | 'status' | 'assigned_aircraft_id' | 'pilot_slot' | 'assigned_icao'
>;

/**
 * Returns where the employees work. Leaves out employees who don't exist on the server, or whose aircraft doesn't exist there.
 */
export const buildAssignmentPayloads = (employees: readonly PlacedEmployee[], aircraft: LocalIdsByServerId): Placement[] => {
  const instances = new Map([...aircraft].map(([instanceId, id]) => [id, instanceId]));
  return employees.flatMap((employee): Placement[] => {
    const { server_instance_id: instance_id, role, status, assigned_aircraft_id: aircraftId, pilot_slot } = employee;
    if (!instance_id) return [];
    const nowhere = { instance_id, aircraft_instance_id: null, pilot_slot: null, icao: null };
    if (role !== 'PILOT') return [{ ...nowhere, icao: status === 'ASSIGNED' ? employee.assigned_icao : null }];
    if (!aircraftId || !pilot_slot) return [nowhere];
    const aircraft_instance_id = instances.get(aircraftId);
    return aircraft_instance_id ? [{ ...nowhere, aircraft_instance_id, pilot_slot }] : [];
  });
};

/** Returns the assignments that the server doesn't have yet. */
export const planAssignmentSync = (placements: readonly Placement[], employees: readonly ServerEmployee[]): Placement[] =>
  placements.filter(({ instance_id, aircraft_instance_id, pilot_slot, icao }) => {
    const known = employees.find((employee) => employee.instance_id === instance_id);
    if (!known) return true;
    return known.role === 'PILOT'
      ? aircraft_instance_id !== (known.assigned_aircraft_instance_id ?? null) || pilot_slot !== (known.pilot_slot ?? null)
      : icao !== (known.assigned_icao ?? null);
  });

interface AssignmentSyncServices
  extends Pick<EconomyMirror, 'applyEconomyMirror'>,
    Pick<SharedServices, 'save' | 'requestContext'> {
  readonly v1Caller: Pick<V1Caller, 'get' | 'mutate'>;
  readonly requestJournal: Pick<RequestJournal, 'findPending' | 'complete'>;
}

export const createAssignmentSync = (services: AssignmentSyncServices): PageCallHandlers['v1:employee-sync-assignments'] => {
  const { save, v1Caller, requestJournal, requestContext } = services;
  return async () => {
    const context = requestContext.capture();
    const imported = requestJournal.findPending(V1_MUTATIONS.importEmployees, 'import-employees', context.accountId);
    if (!imported) return { sent: 0, failed: 0, skipped: 0 };
    const db = save.getGameStateDb();
    const employees = db.prepare<[], HiredEmployeeRow>('SELECT * FROM hired_employees').all();
    const placements = buildAssignmentPayloads(employees, readAircraftLocalIds(db));
    const state = placements.length > 0 ? await v1Caller.get('stateSync') : null;
    // The server imports the company after the staff. Until it has both, it can't assign anybody.
    if (state && !(state.ok && state.data.migration?.economy_imported)) return { sent: 0, failed: placements.length, skipped: 0 };

    const planned = planAssignmentSync(placements, state?.data.employees ?? []);
    let failed = 0;
    for (const placement of planned) {
      const result = await v1Caller.mutate('employeeAssign', placement, wishIdBuilders.assign(placement));
      if (!result.ok) failed += 1;
      // The answer holds the company's money if the company had to pay for the employee's journey.
      else if (result.data.economy) services.applyEconomyMirror(result.data.economy);
    }
    if (failed === 0 && requestContext.isCurrent(context)) requestJournal.complete(imported.requestId);
    return { sent: planned.length, failed, skipped: placements.length - planned.length };
  };
};
