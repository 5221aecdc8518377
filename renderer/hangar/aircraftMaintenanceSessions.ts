/**
 * Keeps what the server has said of each aircraft's maintenance: in memory, and in the save for when the page is loaded again.
 * Whether an aircraft is in maintenance at all is decided by the movement projection.
 */
import { create } from 'zustand';
import type { LateAnswerAboutMaintenance } from '../../bridge/v1/fleet.ts';
import type { MaintenanceQuote } from '../../rules/records/server/aircraftMaintenanceCalls.ts';
import type { ServerMaintenanceSession } from '../../rules/records/server/autonomousCalls.ts';
import { parseServerTimeMs } from '../../rules/times.ts';
import {
  absentIfUnfit,
  fittingEntries,
  listOf,
  nonEmptyText,
  number,
  parseAndCheckJson,
  type Shape,
  shapeWithFields,
  text,
  trueOrFalse,
  withDefault,
} from '../../rules/valueShapes.ts';
import { type MaintenanceNoticeMechanic, mechanicInNoticeShape } from '../state/aircraftMaintenanceNotices.ts';
import { sendEventWithinPage } from '../state/eventsWithinPage.ts';
import { gameProgressStorage } from '../state/gameProgressStorage.ts';
import type { OwnedAircraft } from '../state/ownedAircraft.ts';
import { findAircraft } from '../state/playerStore.ts';

export type MaintenanceResult = Extract<LateAnswerAboutMaintenance, { op: 'COMPLETE' }>['result'];

/** A session as the server sent it. */
interface StartedMaintenance {
  /** `owned_aircraft.id` */
  readonly localId: number;
  readonly sessionId: string;
  readonly started_at: string;
  readonly due_at: string;
  readonly cost: number;
}

export interface MaintenanceDetails {
  readonly quote?: MaintenanceQuote;
  /** `baseCost` to `timeCouponUsed` are what the page computed before the maintenance began. */
  readonly baseCost?: number;
  readonly timeBeforeCouponMin?: number;
  readonly costCouponUsed?: boolean;
  readonly timeCouponUsed?: boolean;
  /** The mechanic whose skill finished the work instantly. */
  readonly instantMechanic?: MaintenanceNoticeMechanic | undefined;
  /** The server's answer to the finished work. It is kept until the player has been told. */
  readonly completionResult?: MaintenanceResult;
}

export interface MaintenanceSession extends StartedMaintenance, MaintenanceDetails {
  /** Milliseconds since the epoch. */
  readonly startMs: number;
  readonly totalMs: number;
  readonly timeMin: number;
  /** `hobbsH` to `aircraftImage` describe the aircraft as it was when the session was last stored. */
  readonly hobbsH: number;
  readonly acName: string;
  readonly airportIcao: string;
  readonly aircraftName: string;
  readonly aircraftRegistration: string;
  readonly aircraftCategory: string;
  readonly aircraftImage: string;
}

interface MaintenanceStore {
  /** By the aircraft's local id. */
  readonly maintenanceSessions: Readonly<Record<number, MaintenanceSession>>;
}

export const useMaintenanceStore = create<MaintenanceStore>(() => ({ maintenanceSessions: {} }));

export const toMaintenanceStorageKey = (localId: number): string => `wl_maint_${localId}`;

const tellOfChange = () => sendEventWithinPage('wl:maintenance-synced');

/** Null when one of the times can't be read. */
const sessionTimesMs = (startedAt: string, dueAt: string): { readonly startMs: number; readonly totalMs: number } | null => {
  const startMs = parseServerTimeMs(startedAt);
  const totalMs = Math.max(0, parseServerTimeMs(dueAt) - startMs);
  return Number.isFinite(totalMs) ? { startMs, totalMs } : null;
};

const isoText = (ms: number): string => {
  const time = new Date(ms);
  return Number.isNaN(time.getTime()) ? '' : time.toISOString();
};

const amount = withDefault(number, 0);
const name = withDefault(text, '');
const unknownTime = withDefault(number, Number.NaN);

const quote = shapeWithFields<MaintenanceQuote>({
  cost: number,
  durationSec: number,
  baseCost: number,
  costBeforeCoupon: number,
  baseDurationSec: number,
  durationBeforeCouponSec: number,
  instantChance: amount,
  mechanicEffects: fittingEntries(shapeWithFields({ source: name, costSaved: amount, timeSavedSec: amount })),
});

/** Checks only the fields that the report to the player needs. If they can't be read, the server is asked again. */
const completion = shapeWithFields({
  session: shapeWithFields({ session_id: text, cost: number, duration_sec: number, instant: trueOrFalse }),
  mechanics: listOf(shapeWithFields({ instance_id: text, current_level: number, xp_gained: number })),
  drops: listOf(text),
}) as Shape<unknown> as Shape<MaintenanceResult>;

const storedSession = shapeWithFields<MaintenanceSession>({
  localId: amount,
  sessionId: nonEmptyText,
  started_at: name,
  due_at: name,
  cost: number,
  startMs: unknownTime,
  totalMs: unknownTime,
  timeMin: amount,
  hobbsH: amount,
  acName: name,
  airportIcao: name,
  aircraftName: name,
  aircraftRegistration: name,
  aircraftCategory: name,
  aircraftImage: name,
  quote: absentIfUnfit(quote),
  baseCost: absentIfUnfit(number),
  timeBeforeCouponMin: absentIfUnfit(number),
  costCouponUsed: absentIfUnfit(trueOrFalse),
  timeCouponUsed: absentIfUnfit(trueOrFalse),
  instantMechanic: absentIfUnfit(mechanicInNoticeShape),
  completionResult: absentIfUnfit(completion),
});

/** Reads a session from the save. Earlier versions stored its times only as numbers. */
export const persistedSession = (localId: number): MaintenanceSession | null => {
  const stored = parseAndCheckJson(gameProgressStorage.getItem(toMaintenanceStorageKey(localId)), storedSession);
  if (!stored) return null;
  const started_at = stored.started_at || isoText(stored.startMs);
  const due_at = stored.due_at || isoText(stored.startMs + stored.totalMs);
  const times = sessionTimesMs(started_at, due_at);
  return times && { ...stored, ...times, localId, started_at, due_at };
};

export const readMaintenanceSession = (localId: number): MaintenanceSession | null =>
  useMaintenanceStore.getState().maintenanceSessions[localId] ?? persistedSession(localId);

const describeAircraft = (aircraft: OwnedAircraft) => ({
  hobbsH: aircraft.hobbs_hours,
  acName: aircraft.short_name || aircraft.name || '',
  airportIcao: aircraft.parked_icao,
  aircraftName: aircraft.name,
  aircraftRegistration: aircraft.registration || aircraft.reg || '',
  aircraftCategory: aircraft.category,
  aircraftImage: aircraft.image,
});

export const isInWorkshop = ({ status }: Pick<OwnedAircraft, 'status'>): boolean => status === '정비중';

/**
 * Stores a maintenance session with the aircraft's current data. Returns null for an invalid or outdated session, which isn't
 * stored.
 */
export const recordMaintenanceSession = (
  started: StartedMaintenance,
  details: MaintenanceDetails = {},
): MaintenanceSession | null => {
  const { localId, sessionId, started_at, due_at, cost } = started;
  const times = sessionTimesMs(started_at, due_at);
  const aircraft = findAircraft(localId);
  if (!times || !sessionId || !Number.isFinite(cost) || !aircraft) return null;
  const previous = readMaintenanceSession(localId);
  const isSame = previous?.sessionId === sessionId;
  if (!details.completionResult && !isInWorkshop(aircraft)) return null;
  // If the aircraft is in maintenance again, this result belongs to an earlier session, and isn't stored.
  if (details.completionResult && previous && !isSame && isInWorkshop(aircraft)) return null;

  const session: MaintenanceSession = {
    ...(isSame && previous),
    ...describeAircraft(aircraft),
    ...details,
    localId,
    sessionId,
    started_at,
    due_at,
    cost,
    ...times,
    timeMin: Math.round(times.totalMs / 60_000),
  };
  useMaintenanceStore.setState(({ maintenanceSessions }) => ({
    maintenanceSessions: { ...maintenanceSessions, [localId]: session },
  }));
  try {
    gameProgressStorage.setItem(toMaintenanceStorageKey(localId), JSON.stringify(session));
  } catch (error) {
    console.error('[maintenance] session cache write failed', error);
  }
  tellOfChange();
  return session;
};

/** Removes the session with this id. Another session of the same aircraft stays. */
export const removeMaintenanceSession = (localId: number, sessionId: string): void => {
  const { maintenanceSessions } = useMaintenanceStore.getState();
  if (maintenanceSessions[localId]?.sessionId === sessionId) {
    const { [localId]: _, ...others } = maintenanceSessions;
    useMaintenanceStore.setState({ maintenanceSessions: others });
  }
  if (persistedSession(localId)?.sessionId === sessionId) gameProgressStorage.removeItem(toMaintenanceStorageKey(localId));
  tellOfChange();
};

export const toStartedMaintenance = (
  localId: number,
  { session_id, started_at, due_at, cost }: Pick<ServerMaintenanceSession, 'session_id' | 'started_at' | 'due_at' | 'cost'>,
): StartedMaintenance => ({ localId, sessionId: session_id, started_at, due_at, cost });
