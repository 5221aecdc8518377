/**
 * Mends what older versions left behind in the fleet. Only of aircraft that the server doesn't know: what the others do is
 * for the server to say.
 */
import { type AircraftEvent, nextStateColumns } from '../../../rules/fleet/aircraftState.ts';
import { lifecycleChangedFields, lifecycleSnapshot } from '../../../rules/fleet/lifecycle.ts';
import type { OwnedAircraftRow } from '../../../rules/records/aircraft.ts';
import { parseServerTimeMs } from '../../../rules/times.ts';
import { getUtcNow } from '../../hub/clock/utcTime.ts';
import { formatAircraftLabel, logFerryArrived } from '../../state/eventLogLines.ts';
import type { OwnedAircraft } from '../../state/ownedAircraft.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { writeSave } from '../../state/saveAccess.ts';

const localFleet = (): OwnedAircraft[] => usePlayerStore.getState().aircraft.filter((each) => !each.server_instance_id);

const change = (id: number, columns: Partial<OwnedAircraftRow & OwnedAircraft>): void => {
  usePlayerStore.setState(({ aircraft }) => ({
    aircraft: aircraft.map((each) => (each.id === id ? { ...each, ...columns } : each)),
  }));
  writeSave((save) => save.upsertAircraft({ id, ...columns }));
};

/** As the trail of the company's aircraft names them. */
const reasons: Readonly<Partial<Record<AircraftEvent, string>>> = {
  TRANSIT_ARRIVED: 'DELIVERY_COMPLETED',
  FORCE_IDLE: 'LOCAL_RECOVERY_FORCE_IDLE',
  FORCE_AWAITING_APPROVAL: 'LOCAL_RECOVERY_AWAITING_APPROVAL',
};

const repair = (aircraft: OwnedAircraft, event: AircraftEvent, more: Partial<OwnedAircraftRow & OwnedAircraft> = {}): void => {
  console.warn(`[Recovery] ${formatAircraftLabel(aircraft)}: ${aircraft.ai_status}, ${event}`);
  const { aiCheckAnchorAt, assignedAircraftId } = usePlayerStore.getState();
  const changes = { ...nextStateColumns(aircraft, event, { now: Date.now(), aiCheckAnchorAt }), ...more };
  change(aircraft.id, changes);
  const player_assigned = aircraft.id === assignedAircraftId;
  const before = lifecycleSnapshot({ ...aircraft, player_assigned });
  const after = lifecycleSnapshot({ ...aircraft, ...changes, player_assigned });
  window.aircraftAuditAPI.record({
    event: 'AIRCRAFT_STATE_TRANSITION',
    ...{ aircraft_instance_id: null, aircraft_id: aircraft.aircraft_id, registration: aircraft.registration },
    ...{ state_event: event, reason: reasons[event] ?? event, source: 'playerStore.transitionAircraftState' },
    ...{ before, after, changed_fields: lifecycleChangedFields(before, after) },
  });
};

/** Once it is known what the hired crews fly. */
export const repairCrewStates = (): void => {
  const inUse = new Set(usePlayerStore.getState().aiActiveMissions.map(({ aircraft_own_id }) => aircraft_own_id));
  for (const aircraft of localFleet()) {
    const { id, ai_status } = aircraft;
    if (ai_status === 'IDLE' && inUse.has(id)) repair(aircraft, 'AI_MISSION_ASSIGNED');
    // No mission at all may also mean that the list could not be read.
    if (ai_status === 'ON_MISSION_AI' && inUse.size > 0 && !inUse.has(id)) repair(aircraft, 'FORCE_IDLE');
  }
};

const noTransit = {
  transit_from_icao: null,
  transit_to_icao: null,
  transit_eta: null,
  transit_started_at: null,
  transit_from_lat: null,
  transit_from_lon: null,
} satisfies Partial<OwnedAircraftRow>;

const repairTransit = (aircraft: OwnedAircraft): void => {
  const { id, hub_move_eta: eta, parked_icao, ai_status, status } = aircraft;
  const [hub] = usePlayerStore.getState().hubIcaos;
  const isMoving = ai_status === 'TRANSIT';
  const hasArrived = eta && parked_icao === hub && parseServerTimeMs(eta) <= getUtcNow();
  if (hasArrived && isMoving) {
    repair(aircraft, 'TRANSIT_ARRIVED', { ...noTransit, status: '대기중' });
    logFerryArrived(formatAircraftLabel(aircraft), parked_icao);
  } else if (hasArrived) {
    change(id, { hub_move_eta: null });
  } else if (isMoving && !eta && status !== 'FERRY' && status !== 'DELIVERY') {
    repair(aircraft, 'FORCE_AWAITING_APPROVAL');
  }
};

/** Now, and whenever fleet or hubs change. */
export const keepTransitsRepaired = (): (() => void) => {
  const repairAll = () => localFleet().forEach(repairTransit);
  repairAll();
  return usePlayerStore.subscribe(({ aircraft, hubIcaos }, before) => {
    if (aircraft !== before.aircraft || hubIcaos !== before.hubIcaos) repairAll();
  });
};
