/** Asks the server to assign staff to aircraft and airports, and translates the page's ids into those of the server. */
import type { Database } from 'better-sqlite3';
import type { PageCallHandlers } from '../../bridge/pageApis.ts';
import type { AircraftCrew } from '../../bridge/v1/staff.ts';
import type { PendingRequest, V1Failure, V1Result } from '../../rules/records/server/callResult.ts';
import type { AircraftCrewAssignment } from '../../rules/records/server/staffCalls.ts';
import { readRefusal } from '../../rules/serverRefusalReason.ts';
import { workerOutcome } from '../diagnostics/fleetAuditLog.ts';
import { readAircraftLocalIds } from '../mirror/localIdsOfAircraftAndStaff.ts';
import { fieldsOf } from '../readUntypedValues.ts';
import { guardCrewHubReturnConflict } from '../save/refuseChangesUntilAircraftArrives.ts';
import type { V1Caller } from '../serverLink/v1Caller.ts';
import { localFailure } from '../serverLink/v1RequestHeadersAndResponse.ts';
import { wishIdBuilders } from '../serverLink/wishIdBuilders.ts';
import type { SharedServices } from '../services/sharedServices.ts';

interface CrewAssignmentServices extends Pick<SharedServices, 'save' | 'diagnostics'> {
  readonly v1Caller: Pick<V1Caller, 'mutate'>;
  /** Returns the unanswered requests of the signed-in account. */
  readonly accountRequests: () => readonly PendingRequest[];
}

export const createCrewAssignmentHandlers = (services: CrewAssignmentServices) => {
  const { save, v1Caller, accountRequests } = services;
  const { aircraftAudit } = services.diagnostics;

  /**
   * Returns a function that translates a local id into the server's id. If the server has none, that function throws the error
   * code in `unknown`. Null stays null.
   */
  const instanceOf = (select: string, unknown: string) => (id: number | null) => {
    if (id === null) return null;
    const instanceId = save.getGameStateDb().prepare<[number], string | null>(select).pluck().get(id);
    if (!instanceId) throw new UnknownToServer(unknown);
    return instanceId;
  };
  const aircraftOf = instanceOf('SELECT server_instance_id FROM owned_aircraft WHERE id = ?', 'AIRCRAFT_NOT_MIGRATED');
  const employeeOf = instanceOf('SELECT server_instance_id FROM hired_employees WHERE hired_id = ?', 'EMPLOYEE_NOT_MIGRATED');

  const guard = (employees: readonly (string | null)[], aircraft: readonly (string | null)[]) => (): V1Failure | undefined => {
    const named = (ids: readonly (string | null)[]) => ids.filter((id) => id !== null);
    const refusal = guardCrewHubReturnConflict(save.getGameStateDb(), accountRequests(), named(employees), named(aircraft));
    return refusal ?? undefined;
  };

  const assign: PageCallHandlers['v1:employee-assign'] = (employeeId, aircraftId, pilot_slot, icao, next) => {
    const body = { instance_id: employeeOf(employeeId) ?? '', aircraft_instance_id: aircraftOf(aircraftId), pilot_slot, icao };
    const { instance_id, aircraft_instance_id } = body;
    const preflight = guard([instance_id], [aircraft_instance_id]);
    return v1Caller.mutate('employeeAssign', body, wishIdBuilders.assign(body), { preflight, next });
  };

  const assignBatch: PageCallHandlers['v1:employee-assign-batch'] = async (crews, next) => {
    const entries = crews.map(
      (crew: AircraftCrew): AircraftCrewAssignment => ({
        aircraft_instance_id: aircraftOf(crew.aircraftLocalId) ?? '',
        captain_instance_id: employeeOf(crew.captainHiredId),
        copilot_instance_id: employeeOf(crew.copilotHiredId),
      }),
    );
    const inOrder = [...entries].sort((a, b) => (a.aircraft_instance_id < b.aircraft_instance_id ? -1 : 1));
    const pilots = entries.flatMap((entry) => [entry.captain_instance_id, entry.copilot_instance_id]);
    const aircraft = entries.map(({ aircraft_instance_id }) => aircraft_instance_id);
    const before = aircraft.map(aircraftAudit.aircraftLifecycleSnapshot);

    const fingerprint = `assign-batch:${JSON.stringify(inOrder)}`;
    const result = await v1Caller.mutate('employeeAssignBatch', { entries }, fingerprint, {
      preflight: guard(pilots, aircraft),
      next,
    });
    entries.forEach((entry, place) => {
      const { aircraft_instance_id, captain_instance_id, copilot_instance_id } = entry;
      const fields = {
        aircraft_instance_id,
        captain_employee_instance_id: captain_instance_id,
        copilot_employee_instance_id: copilot_instance_id,
        worker_result: workerOutcome(result),
      };
      if (!result.ok) {
        aircraftAudit.recordAircraftOperation('AIRCRAFT_CREW_ASSIGNMENT_REJECTED', fields);
        return;
      }
      const change = {
        reason: captain_instance_id || copilot_instance_id ? 'CREW_ASSIGNED' : 'CREW_UNASSIGNED',
        source: 'main.v1:employee-assign-batch',
        before: before[place] ?? null,
        after: aircraftAudit.aircraftLifecycleSnapshot(aircraft_instance_id),
      };
      // The answer holds the company's money only if a pilot had to travel to the aircraft.
      const authoritative_amount = result.data.economy ? { relocation_related: true } : null;
      aircraftAudit.recordAircraftStateChange('AIRCRAFT_CREW_ASSIGNMENT_CONFIRMED', change, { ...fields, authoritative_amount });
    });
    return result.ok ? result : { ...result, ...withLocalIds(save.getGameStateDb(), result) };
  };

  return {
    'v1:employee-assign': refusing(assign),
    'v1:employee-assign-batch': refusing(assignBatch),
  } satisfies Partial<PageCallHandlers>;
};

class UnknownToServer extends Error {}

const refusing =
  <Args extends unknown[], Data>(ask: (...args: Args) => V1Result<Data> | Promise<V1Result<Data>>) =>
  async (...args: Args): Promise<V1Result<Data>> => {
    try {
      return await ask(...args);
    } catch (error) {
      if (error instanceof UnknownToServer) return localFailure(error.message, false);
      throw error;
    }
  };

/** Replaces the server's aircraft ids by local ones, so that the page can mark the aircraft of each failure. */
const withLocalIds = (db: Database, { message = '' }: V1Failure): Pick<V1Failure, 'message'> => {
  // `failures` is missing if the refusal isn't written in JSON.
  const { failures } = readRefusal({ message });
  if (!Array.isArray(failures)) return {};
  const aircraft = readAircraftLocalIds(db);
  const local = failures.map(fieldsOf).map(({ aircraftId, code, detail }) => ({
    aircraftLocalId: aircraft.get(String(aircraftId)) ?? null,
    code,
    detail,
  }));
  return { message: JSON.stringify({ failures: local }) };
};
