/** Builds the request by which the server prices a flight. */
import type { CrewSnapshot, LandingGrade } from '../../rules/records/mission.ts';
import type { FlightPriceRequest } from '../../rules/records/server/missionCalls.ts';
import type { HiredEmployeeRow } from '../../rules/records/staff.ts';
import { isLocalId } from '../save/crewSnapshotInMission.ts';

type Seated = Pick<
  HiredEmployeeRow,
  'hired_id' | 'server_instance_id' | 'role' | 'status' | 'assigned_aircraft_id' | 'pilot_slot'
>;

/** Returns the server's ids of both pilots: null for an empty seat, and for a pilot whom the server doesn't know. */
const findCrewInstanceIds = (employees: readonly Seated[], aircraftLocalId: number, copilotHiredId: number | null) => {
  const seated = (slot: Seated['pilot_slot']) =>
    employees.find(
      (one) =>
        one.role === 'PILOT' &&
        one.status === 'ASSIGNED' &&
        one.assigned_aircraft_id === aircraftLocalId &&
        one.pilot_slot === slot,
    );
  const chosen = copilotHiredId === null ? undefined : employees.find(({ hired_id }) => hired_id === copilotHiredId);
  return {
    captain: seated('CAPTAIN')?.server_instance_id || null,
    copilot: (chosen ?? seated('COPILOT'))?.server_instance_id || null,
  };
};

export interface FlownMission {
  readonly aircraftLocalId: number;
  readonly offerToken: string;
  /**
   * The crew at the departure. Missions from older versions lack this field, so the pilots who are assigned to the aircraft are
   * used instead.
   */
  readonly crewSnapshot?: CrewSnapshot;
  readonly copilotHiredId: number | null;
  readonly airborneSec?: number;
  readonly blockSec?: number;
  readonly xpElapsedSec?: number;
  readonly timePolicy?: string;
  readonly landingGrade?: LandingGrade;
}

export type FlightPriceRequestResult =
  | { readonly ok: true; readonly payload: FlightPriceRequest }
  | { readonly ok: false; readonly reason: 'no_aircraft' | 'aircraft_not_migrated' | 'crew_not_confirmed' };

export const buildCompletePayload = (
  flown: FlownMission,
  fleet: readonly { readonly id: number; readonly server_instance_id: string | null }[],
  employees: readonly Seated[],
): FlightPriceRequestResult => {
  const { aircraftLocalId, crewSnapshot: crew, timePolicy, landingGrade } = flown;
  if (!isLocalId(aircraftLocalId)) return { ok: false, reason: 'no_aircraft' };
  const instanceId = fleet.find(({ id }) => id === aircraftLocalId)?.server_instance_id;
  if (!instanceId) return { ok: false, reason: 'aircraft_not_migrated' };
  const isConfirmed =
    crew?.state === 'CONFIRMED' &&
    crew.locked &&
    crew.aircraftLocalId === aircraftLocalId &&
    crew.aircraftInstanceId === instanceId;
  if (crew && !isConfirmed) return { ok: false, reason: 'crew_not_confirmed' };

  const { captain, copilot } = crew
    ? { captain: crew.captainInstanceId, copilot: crew.copilotInstanceId }
    : findCrewInstanceIds(employees, aircraftLocalId, flown.copilotHiredId);
  return {
    ok: true,
    payload: {
      offer_token: flown.offerToken,
      aircraft_instance_id: instanceId,
      captain_instance_id: captain,
      copilot_instance_id: copilot,
      ...seconds('airborne_sec', flown.airborneSec),
      ...seconds('block_sec', flown.blockSec),
      ...seconds('xp_elapsed_sec', flown.xpElapsedSec),
      ...(timePolicy === 'COMPLETE_CLICK_V1' && { time_policy: timePolicy }),
      ...(landingGrade && { landing_grade: landingGrade }),
    },
  };
};

/** Returns an object with the field `name`, which holds the time in whole seconds. Returns `{}` if the time wasn't measured. */
const seconds = (name: 'airborne_sec' | 'block_sec' | 'xp_elapsed_sec', value: number | undefined) =>
  value !== undefined && Number.isFinite(value) && value >= 0 ? { [name]: Math.floor(value) } : {};
