/** Finishes maintenance that is due: gets the result from the server, and tells the player by report, mail and event log. */
import type { NewEmail } from '../../bridge/emails.ts';
import { msfsAirportCode } from '../../rules/airports/airportCodesInSaveAndSimulator.ts';
import { maintenanceEffectBreakdown } from '../../rules/fleet/maintenanceCostsAndSavings.ts';
import { GRADE_ORDER } from '../../rules/staff/promotion.ts';
import { formatAircraftLabel } from '../looks/aircraftNames.ts';
import {
  enqueueMaintenanceCompleteNotice,
  type MaintenanceCompleteNotice,
  type MaintenanceNoticeMechanic,
  toMechanicInNotice,
} from '../state/aircraftMaintenanceNotices.ts';
import { logMaintenanceInstant } from '../state/eventLogLines.ts';
import { useEventLogStore } from '../state/eventLogStore.ts';
import { sendEventWithinPage } from '../state/eventsWithinPage.ts';
import { refreshMovementProjection } from '../state/movementProjection.ts';
import { findAircraft, onFleetChange, usePlayerStore } from '../state/playerStore.ts';
import { settle } from '../state/settle.ts';
import { useStaffStore } from '../state/staffStore.ts';
import { formatNumber } from '../texts/amounts.ts';
import { getItemName } from '../texts/staffAndItemNames.ts';
import { fill, t } from '../texts/texts.ts';
import { runWhenDue } from '../time/runWhenDue.ts';
import { getUtcNow } from '../time/utcTime.ts';
import {
  isInWorkshop,
  type MaintenanceResult,
  type MaintenanceSession,
  persistedSession,
  readMaintenanceSession,
  recordMaintenanceSession,
  removeMaintenanceSession,
  useMaintenanceStore,
} from './aircraftMaintenanceSessions.ts';

/** How long to wait before asking again after the server has refused or hasn't answered. */
const RETRY_AFTER_MS = 10_000;

const completingSessions = new Set<string>();
/** The earliest time at which the server is asked again about each maintenance session, by the session's id. */
const retryAt = new Map<string, number>();

/** Lists the company's mechanics who did the work, the best first. If there were none, a mechanic of the airport did it. */
const listMechanics = ({ mechanics, session }: MaintenanceResult, airportIcao: string): MaintenanceNoticeMechanic[] => {
  const { employees } = useStaffStore.getState();
  const own = mechanics
    .flatMap(({ instance_id, current_level, xp_gained }) => {
      const employee = employees.find(({ server_instance_id }) => server_instance_id === instance_id);
      return employee ? toMechanicInNotice(employee, { level: current_level, xpGained: xp_gained }) : [];
    })
    .sort((a, b) => gradePlace(b.grade) - gradePlace(a.grade));
  const airportsOwn = {
    instanceId: `local:${session.session_id}`,
    name: `${msfsAirportCode(airportIcao)} ${t('hgr_local_mechanic')}`.trim(),
    grade: null,
    level: null,
    imageFile: null,
    xpGained: 0,
    local: true,
  };
  return own.length > 0 ? own : [airportsOwn];
};

const gradePlace = (grade: MaintenanceNoticeMechanic['grade']): number => (grade ? GRADE_ORDER.indexOf(grade) : -1);

const listDrops = async ({ drops, drop_details }: MaintenanceResult): Promise<MaintenanceCompleteNotice['drops']> => {
  if (drops.length === 0) return [];
  const items = await window.itemsAPI.getAll().catch(() => []);
  return drops.map((itemId, index) => {
    const item = items.find(({ item_id }) => item_id === itemId);
    const name = (item && getItemName(item)) || itemId;
    return { itemId, name, grade: item?.grade ?? null, source: drop_details?.[index]?.source ?? null };
  });
};

const writeMail = (
  session: MaintenanceSession,
  { mechanics, drops }: Pick<MaintenanceCompleteNotice, 'mechanics' | 'drops'>,
): NewEmail => {
  const { acName: name, airportIcao, sessionId, timeMin } = session;
  const found = drops.map((drop) => `  • ${drop.name}`).join('\n');
  const values = {
    name,
    cost: formatNumber(session.cost),
    time: fill(t('hgr_email_maint_time_fmt'), { n: timeMin }),
    drop: found && t('hgr_email_maint_drop') + found,
  };
  return {
    type: 'MAINTENANCE',
    from_name: mechanics[0]?.name ?? t('hgr_local_mechanic'),
    subject: fill(t('hgr_email_maint_subject'), values),
    body: fill(t('hgr_email_maint_body'), values),
    auto_delete: 1,
    delete_trigger: `MAINTENANCE:${sessionId}`,
    related_icao: airportIcao || null,
  };
};

const describeCompletion = async (entry: MaintenanceSession, result: MaintenanceResult): Promise<MaintenanceCompleteNotice> => {
  const { airportIcao } = entry;
  const airport = airportIcao ? await window.airportsAPI.getByIcao(airportIcao).catch(() => null) : null;
  const { session } = result;
  return {
    sessionId: entry.sessionId,
    aircraftName: entry.aircraftName || entry.acName,
    aircraftRegistration: entry.aircraftRegistration ?? '',
    aircraftCategory: entry.aircraftCategory ?? '',
    aircraftImage: entry.aircraftImage ?? '',
    airportIcao,
    airportName: airport?.name ?? null,
    ...maintenanceEffectBreakdown({ quote: entry.quote, session, fallback: entry }),
    lifeExtendedHours: result.life_extended_hours ?? 0,
    instant: session.instant,
    ...(session.instant && { instantMechanic: entry.instantMechanic }),
    mechanics: listMechanics(result, airportIcao),
    drops: await listDrops(result),
  };
};

const complete = async (session: MaintenanceSession): Promise<boolean> => {
  const { localId, sessionId } = session;
  const before = findAircraft(localId);
  const notYet = () => null;
  const result =
    session.completionResult ??
    (await settle<MaintenanceResult, MaintenanceResult | null>(window.v1API.maintenanceComplete(sessionId), {
      done: (completed) => completed,
      // If the server refuses or doesn't answer, it is asked again later.
      refused: notYet,
      unanswered: notYet,
    }));
  if (!result) return false;
  refreshMovementProjection();
  const aircraft = findAircraft(localId) ?? before;
  const notice = await describeCompletion(session, result);
  // Until `maintenanceCompleteLocalAck`, the main process keeps the server's answer. So if one of these steps fails, all of them
  // are repeated later.
  await window.emailsAPI.add(writeMail(session, notice));
  sendEventWithinPage('wl:email-added');
  enqueueMaintenanceCompleteNotice(notice);
  await window.v1API.maintenanceCompleteLocalAck(sessionId);
  removeMaintenanceSession(localId, sessionId);
  if (!aircraft) return true;
  const ac = formatAircraftLabel(aircraft);
  if (result.session.instant) logMaintenanceInstant(ac);
  else useEventLogStore.getState().addEvent('maintenance', fill(t('evlog_maint_complete'), { ac }));
  return true;
};

/** Finishes the aircraft's maintenance, and returns whether the player has been told of the result. */
export const completeMaintenanceFromStoredEntry = async (localId: number): Promise<boolean> => {
  const session = readMaintenanceSession(localId);
  if (!session || completingSessions.has(session.sessionId)) return false;
  const { sessionId } = session;
  completingSessions.add(sessionId);
  let isCompleted = false;
  try {
    isCompleted = await complete(session);
  } catch (error) {
    console.error('[maintenance] completion display failed', error);
  }
  completingSessions.delete(sessionId);
  if (isCompleted) retryAt.delete(sessionId);
  else retryAt.set(sessionId, getUtcNow() + RETRY_AFTER_MS);
  return isCompleted;
};

/** Finishes the maintenance that is due. Returns when to check again, unless something changes before. */
export const pollMaintenanceCompletion = (now = getUtcNow()): number => {
  let next = Number.POSITIVE_INFINITY;
  for (const aircraft of usePlayerStore.getState().aircraft) {
    const { id } = aircraft;
    const isIn = isInWorkshop(aircraft);
    const known = useMaintenanceStore.getState().maintenanceSessions[id];
    const stored = known ? null : persistedSession(id);
    // A page that was loaded after the maintenance had begun finds the session only in the save.
    const session = known ?? (stored && isIn ? recordMaintenanceSession(stored) : stored);
    if (!session || !(isIn || session.completionResult)) continue;
    const endsAt = session.completionResult ? now : session.startMs + session.totalMs;
    const dueAt = Math.max(endsAt, retryAt.get(session.sessionId) ?? 0);
    if (dueAt <= now) void completeMaintenanceFromStoredEntry(id);
    next = Math.min(next, dueAt <= now ? now + RETRY_AFTER_MS : dueAt);
  }
  return next;
};

export const completeMaintenanceWhenDue = (): (() => void) =>
  runWhenDue(pollMaintenanceCompletion, [onFleetChange, useMaintenanceStore.subscribe]);
