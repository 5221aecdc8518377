/** Computes the state of an aircraft after an event, and the columns in which the save stores that state. */
import type { AircraftAiStatus, OwnedAircraftRow } from '../records/aircraft.ts';
import type { ComputerClockMs } from '../times.ts';

export const aircraftEvents = [
  'PURCHASE_INSTANT',
  'PURCHASE_FERRY',
  'LIFE_DEPLETED',
  'FORCE_AWAITING_APPROVAL',
  'FORCE_IDLE',
  'RETURN_TO_IDLE',
  'AI_MISSION_ASSIGNED',
  'AI_MISSION_COMPLETED',
  'WAIT_AFTER_MISSION',
  'CANCEL_WAIT_AFTER_MISSION',
  'RESERVE_HUB_MOVE',
  'CANCEL_HUB_MOVE_RESERVE',
  'USER_FORCE_TRANSIT',
  'USER_TRANSIT_START',
  'TRANSIT_ARRIVED',
  'USER_MAINTENANCE_START',
  'MAINTENANCE_COMPLETED',
  'USER_APPROVE_DISPATCH',
  'USER_CANCEL_DISPATCH',
  'DISPATCH_COUNTDOWN_EXPIRED',
] as const;
export type AircraftEvent = (typeof aircraftEvents)[number];

/** `hub_move_reserved` and `wait_after_mission` say what the aircraft does once its current autonomous mission is over. */
type AircraftState = {
  readonly state: AircraftAiStatus;
  readonly hub_move_reserved: boolean;
  /** Absent means false. */
  readonly wait_after_mission?: boolean;
};

/** For each state, which event leads to which state. These events also clear `hub_move_reserved` and `wait_after_mission`. */
const moves: Readonly<Record<AircraftAiStatus, Partial<Record<AircraftEvent, AircraftAiStatus>>>> = {
  IDLE: { FORCE_AWAITING_APPROVAL: 'AWAITING_APPROVAL', AI_MISSION_ASSIGNED: 'ON_MISSION_AI' },
  AWAITING_APPROVAL: {
    USER_MAINTENANCE_START: 'MAINTENANCE',
    USER_TRANSIT_START: 'TRANSIT',
    USER_APPROVE_DISPATCH: 'DISPATCH_COUNTDOWN',
    RETURN_TO_IDLE: 'IDLE',
  },
  DISPATCH_COUNTDOWN: { USER_CANCEL_DISPATCH: 'AWAITING_APPROVAL', DISPATCH_COUNTDOWN_EXPIRED: 'IDLE' },
  ON_MISSION_AI: { FORCE_IDLE: 'IDLE', USER_FORCE_TRANSIT: 'TRANSIT', CANCEL_HUB_MOVE_RESERVE: 'ON_MISSION_AI' },
  TRANSIT: { FORCE_AWAITING_APPROVAL: 'AWAITING_APPROVAL', TRANSIT_ARRIVED: 'AWAITING_APPROVAL' },
  MAINTENANCE: { MAINTENANCE_COMPLETED: 'AWAITING_APPROVAL' },
  GROUNDED: {},
};

const inState = (state: AircraftAiStatus, wishes: { reserved?: boolean; wait?: boolean } = {}): AircraftState => ({
  state,
  hub_move_reserved: wishes.reserved ?? false,
  wait_after_mission: wishes.wait ?? false,
});

/**
 * Returns the state after the event. Throws when the event isn't allowed in the `current` state, which is null for an aircraft
 * that is being bought.
 */
export const computeNextAircraftState = (current: AircraftState | null, event: AircraftEvent): AircraftState => {
  if (!current) {
    if (event === 'PURCHASE_INSTANT') return inState('AWAITING_APPROVAL');
    if (event === 'PURCHASE_FERRY') return inState('TRANSIT');
    throw new Error(`[AircraftAiState] invalid event "${event}" for a not-yet-existing aircraft (current=null)`);
  }

  const { state, hub_move_reserved: reserved, wait_after_mission: wait } = current;
  if (event === 'LIFE_DEPLETED' && state !== 'GROUNDED') return inState('GROUNDED');
  if (event === 'RETURN_TO_IDLE' && state === 'IDLE') return current;

  if (state === 'ON_MISSION_AI') {
    if (event === 'WAIT_AFTER_MISSION') return inState(state, { wait: true });
    if (event === 'CANCEL_WAIT_AFTER_MISSION') return inState(state, { reserved });
    if (event === 'RESERVE_HUB_MOVE') return inState(state, { reserved: true });
    if (event === 'AI_MISSION_COMPLETED') {
      if (wait) return inState('AWAITING_APPROVAL');
      return reserved ? inState('AWAITING_APPROVAL', { reserved }) : inState('IDLE');
    }
  }
  if (state === 'AWAITING_APPROVAL' && reserved && event !== 'USER_TRANSIT_START') {
    if (event === 'CANCEL_HUB_MOVE_RESERVE') return inState(state);
    throw new Error('[AircraftAiState] HUB_RETURN_PENDING');
  }

  const next = moves[state][event];
  if (!next) throw new Error(`[AircraftAiState] invalid transition: state=${state} event=${event}`);
  return inState(next);
};

const DISPATCH_COUNTDOWN_MS = 60_000;
/** How often the interface looks for aircraft to dispatch. */
export const AI_CHECK_INTERVAL_MS = 60_000;

/**
 * Returns how many milliseconds are left until the interface next looks for aircraft to dispatch. `anchor` is the time of an
 * earlier check, or null when there was none.
 */
export const timeUntilNextAiCheck = (anchor: ComputerClockMs | null | undefined, now: ComputerClockMs): number => {
  const elapsed = (now - (anchor ?? now)) % AI_CHECK_INTERVAL_MS;
  return elapsed === 0 ? 0 : AI_CHECK_INTERVAL_MS - elapsed;
};

/**
 * A dispatch countdown is treated as finished this many milliseconds before its end, because the interface might check it
 * slightly too early.
 */
const EARLY_LOOK_MS = 1000;

/**
 * Whether the dispatch countdown has ended. If more time is left than any countdown lasts, the clock was put back, and the
 * countdown also counts as over.
 */
export const isDispatchCountdownOver = (until: string, now: ComputerClockMs): boolean => {
  const left = Date.parse(until) - now;
  return !(left > EARLY_LOOK_MS && left <= DISPATCH_COUNTDOWN_MS + AI_CHECK_INTERVAL_MS);
};

export type AircraftStateColumns = Pick<
  OwnedAircraftRow,
  'ai_status' | 'hub_move_reserved' | 'wait_after_mission' | 'dispatch_countdown_until' | 'hub_move_eta'
>;

/** Returns the columns that the event changes, to be written together. Throws when the event isn't allowed. */
export const computeAircraftColumnsAfterEvent = (
  aircraft: Omit<AircraftStateColumns, 'hub_move_eta'> | null,
  event: AircraftEvent,
  { now, aiCheckAnchorAt }: { readonly now: ComputerClockMs; readonly aiCheckAnchorAt: ComputerClockMs | null },
): AircraftStateColumns => {
  const current = aircraft && {
    // `ai_status` is empty in old saves.
    state: aircraft.ai_status || 'IDLE',
    hub_move_reserved: aircraft.hub_move_reserved === 1,
    wait_after_mission: aircraft.wait_after_mission === 1,
  };
  const next = computeNextAircraftState(current, event);
  const countdownEnd = () => new Date(now + DISPATCH_COUNTDOWN_MS + timeUntilNextAiCheck(aiCheckAnchorAt, now)).toISOString();

  return {
    ai_status: next.state,
    hub_move_reserved: next.hub_move_reserved ? 1 : 0,
    wait_after_mission: next.wait_after_mission ? 1 : 0,
    dispatch_countdown_until:
      next.state === 'DISPATCH_COUNTDOWN'
        ? countdownEnd()
        : // `dispatch_countdown_until` is kept after the countdown, because it locks the crew until take-off.
          event === 'DISPATCH_COUNTDOWN_EXPIRED' && aircraft
          ? aircraft.dispatch_countdown_until
          : null,
    hub_move_eta: null,
  };
};

/** Whether the crew can't be changed: from the approval of the dispatch until take-off. */
export const isDispatchCrewLocked = (aircraft: Pick<OwnedAircraftRow, 'ai_status' | 'dispatch_countdown_until'>): boolean =>
  aircraft.ai_status === 'DISPATCH_COUNTDOWN' || (aircraft.ai_status === 'IDLE' && Boolean(aircraft.dispatch_countdown_until));
