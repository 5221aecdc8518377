/** Finds what the hangar screen shows about an aircraft, and what the player can do with the aircraft now. */
import { isAiSearchInterruptible, parseAiSearch } from '../autonomous/missionSearchAndFerryToStart.ts';
import type { AircraftStatus, OwnedAircraftRow } from '../records/aircraft.ts';
import type { AiSearchPlan } from '../records/autonomousMissions.ts';
import { isMaintenanceStartAiState } from '../staff/aircraftAndCrewAvailability.ts';
import type { ServerMs } from '../times.ts';
import { canStartManualFerry } from './ferry.ts';
import { isLeaseExpired, isLeaseRenewable } from './lease.ts';

type Aircraft = Pick<
  OwnedAircraftRow,
  | 'status'
  | 'ai_status'
  | 'parked_icao'
  | 'hub_move_eta'
  | 'hub_move_reserved'
  | 'wait_after_mission'
  | 'transit_to_icao'
  | 'transit_eta'
  | 'ferry_eta'
  | 'dispatch_countdown_until'
  | 'ai_search_json'
  | 'lease_due_at'
  | 'lease_renewal_pending'
  | 'server_instance_id'
  | 'remaining_life_hours'
>;

export interface AircraftFacts {
  readonly aircraft: Aircraft;
  /** Whether the player, and not a hired crew, flies the aircraft. */
  readonly isPlayers: boolean;
  readonly isOnAir: boolean;
  /** Whether the aircraft's hired crew flies a mission. */
  readonly hasCrewMission: boolean;
  readonly isInWorkshop: boolean;
  readonly hasCaptain: boolean;
  /** Whether the aircraft has a captain, and a first officer if it needs one. */
  readonly hasDispatchCrew: boolean;
  readonly isOverdue: boolean;
  readonly hubIcao: string | null;
}

/** What the hangar screen shows about an aircraft. `until` is an ISO time, or null when it is unknown. */
export type DisplayedAircraftStatus =
  | { readonly kind: 'lease over' | 'awaits hub return' | 'in flight' }
  | { readonly kind: 'dispatch'; readonly isApproved: boolean; readonly isUsable: boolean; readonly until: string | null }
  | { readonly kind: 'hub move' | 'delivery'; readonly until: string | null }
  | { readonly kind: 'ferry'; readonly to: string | null; readonly until: string | null }
  | { readonly kind: 'status'; readonly status: AircraftStatus }
  | { readonly kind: 'search'; readonly phase: AiSearchPlan['phase'] | null };

export interface AvailableAircraftActions {
  readonly news: DisplayedAircraftStatus | null;
  readonly maintenance: 'running' | 'possible' | null;
  readonly canCancelWait: boolean;
  readonly canCancelSearch: boolean;
  readonly ferry: 'possible' | 'not now' | null;
  readonly hubMove: 'possible' | 'reserved' | null;
}

const isAway = ({ status }: Aircraft): boolean => status === '미션중' || status === 'FERRY' || status === 'DELIVERY';

/** Whether the player can renew the lease of the aircraft that they fly. Other leases are renewed at the next dispatch. */
export const canRenewPlayerLease = (
  facts: Omit<AircraftFacts, 'hasCaptain' | 'hasDispatchCrew' | 'isOverdue' | 'hubIcao'>,
  now: ServerMs,
) => {
  const { aircraft } = facts;
  return (
    facts.isPlayers &&
    Boolean(aircraft.server_instance_id) &&
    isLeaseRenewable(aircraft, now) &&
    !(facts.isOnAir || facts.hasCrewMission || facts.isInWorkshop || isAway(aircraft)) &&
    aircraft.status !== '정비중' &&
    aircraft.ai_status !== 'MAINTENANCE' &&
    !(aircraft.hub_move_eta || aircraft.transit_to_icao || aircraft.hub_move_reserved)
  );
};

const findDispatch = ({ aircraft, isPlayers, hasDispatchCrew }: AircraftFacts, now: ServerMs): DisplayedAircraftStatus | null => {
  const { ai_status, dispatch_countdown_until: until, hub_move_reserved } = aircraft;
  const isCounting = ai_status === 'DISPATCH_COUNTDOWN';
  const isExpired = isLeaseExpired(aircraft, now);
  if (isPlayers || !(isCounting || ai_status === 'AWAITING_APPROVAL' || (ai_status === 'IDLE' && isExpired))) return null;
  return {
    kind: 'dispatch',
    isApproved: isCounting && !isExpired,
    isUsable: isCounting || (!hub_move_reserved && hasDispatchCrew),
    until: isCounting ? until : null,
  };
};

/**
 * Returns when the aircraft arrives at the hub, or null when it isn't moving there. If the move began with a cancelled mission,
 * `transit_eta` holds this time instead of `hub_move_eta`.
 */
export const findArrivalTimeAtHub = ({
  status,
  hub_move_eta,
  transit_to_icao,
  transit_eta,
}: Pick<Aircraft, 'status' | 'hub_move_eta' | 'transit_to_icao' | 'transit_eta'>): string | null =>
  hub_move_eta ?? (status === '대기중' && transit_to_icao ? transit_eta : null);

const findNews = (facts: AircraftFacts, isFree: boolean, now: ServerMs): DisplayedAircraftStatus | null => {
  const { aircraft, isOnAir, isPlayers } = facts;
  const { status, ai_status, transit_to_icao: to, transit_eta } = aircraft;
  if (canRenewPlayerLease(facts, now)) return { kind: 'lease over' };
  if (aircraft.hub_move_reserved && !isOnAir) return { kind: 'awaits hub return' };
  const dispatch = isFree ? findDispatch(facts, now) : null;
  if (dispatch) return dispatch;
  const hubMoveEta = findArrivalTimeAtHub(aircraft);
  if (hubMoveEta) return { kind: 'hub move', until: hubMoveEta };
  const until = aircraft.ferry_eta ?? transit_eta;
  if (status === 'FERRY') return { kind: 'ferry', to, until };
  if (status === 'DELIVERY') return { kind: 'delivery', until };
  if (isOnAir) return { kind: 'in flight' };
  if (status !== '대기중') return { kind: 'status', status };
  if (ai_status !== 'IDLE' || isPlayers || !facts.hasCaptain) return null;
  return { kind: 'search', phase: parseAiSearch(aircraft.ai_search_json)?.phase ?? null };
};

const findHubMove = (facts: AircraftFacts): AvailableAircraftActions['hubMove'] => {
  const { aircraft, isOnAir, isPlayers, hasCrewMission, hubIcao } = facts;
  const { status, ai_status, hub_move_eta, hub_move_reserved } = aircraft;
  if (hub_move_eta || status === '정비중' || status === 'DELIVERY' || status === 'FERRY') return null;
  if (isOnAir && !hasCrewMission) return null;
  const isStoppable =
    ai_status === 'AWAITING_APPROVAL' ||
    ai_status === 'ON_MISSION_AI' ||
    (ai_status === 'IDLE' && isAiSearchInterruptible(aircraft.ai_search_json));
  if (!isStoppable) return null;
  if (hub_move_reserved) return 'reserved';
  return hubIcao && !isPlayers && (isOnAir || aircraft.parked_icao !== hubIcao) ? 'possible' : null;
};

export const findAircraftActions = (facts: AircraftFacts, now: ServerMs): AvailableAircraftActions => {
  const { aircraft, isOnAir, isPlayers } = facts;
  const { ai_status, status, hub_move_reserved, hub_move_eta, transit_to_icao } = aircraft;
  const isFree = !isOnAir && !hub_move_eta && !isAway(aircraft);
  const canStart = isFree && isMaintenanceStartAiState(ai_status) && !hub_move_reserved;
  return {
    news: findNews(facts, isFree, now),
    maintenance: facts.isInWorkshop ? 'running' : canStart ? 'possible' : null,
    canCancelWait: Boolean(aircraft.wait_after_mission) && facts.hasCrewMission && ai_status === 'ON_MISSION_AI',
    canCancelSearch:
      isFree &&
      !isPlayers &&
      ai_status === 'IDLE' &&
      status !== '정비중' &&
      !(hub_move_reserved || transit_to_icao) &&
      isAiSearchInterruptible(aircraft.ai_search_json),
    ferry:
      ai_status !== 'AWAITING_APPROVAL' || isOnAir || isPlayers
        ? null
        : canStartManualFerry(aircraft, isOnAir, facts.isOverdue)
          ? 'possible'
          : 'not now',
    hubMove: findHubMove(facts),
  };
};
