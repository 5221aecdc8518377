/** Ends maintenance whose time has come: with the server, in the log, and by a mail to the player. */
import type { NewEmail } from '../../bridge/emails.ts';
import { GRADE_ORDER } from '../../rules/staff/promotion.ts';
import { useStaffStore } from '../employees/staffStore.ts';
import { getUtcNow } from '../hub/clock/utcTime.ts';
import { formatAircraftLabel, logMaintenanceInstant } from '../state/eventLogLines.ts';
import { useEventLogStore } from '../state/eventLogStore.ts';
import { refreshMovementProjection } from '../state/movementProjection.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { getIntlLocale } from '../texts/language.ts';
import { getEmpName, getItemName } from '../texts/recordTexts.ts';
import { fill, t } from '../texts/texts.ts';
import {
  isInWorkshop,
  type MaintenanceCompletion,
  type MaintenanceSession,
  persistedSession,
  readMaintenanceSession,
  recordMaintenanceSession,
  removeMaintenanceSession,
  useMaintenanceStore,
} from './maintenanceSessions.ts';

const POLL_INTERVAL_MS = 500;
/** A server that refuses, or doesn't answer, isn't asked at each look. */
const RETRY_AFTER_MS = 10_000;

const completingSessions = new Set<string>();
/** By session. */
const retryAt = new Map<string, number>();

const findAircraft = (localId: number) => usePlayerStore.getState().aircraft.find(({ id }) => id === localId);

/** The best of those who worked on it signs, else somebody of the airport. */
const nameSender = ({ mechanics }: MaintenanceCompletion, airportIcao: string): string => {
  const { employees } = useStaffStore.getState();
  const [best] = mechanics
    .flatMap(({ instance_id }) => employees.find(({ server_instance_id }) => server_instance_id === instance_id) ?? [])
    .sort((a, b) => GRADE_ORDER.indexOf(b.grade) - GRADE_ORDER.indexOf(a.grade));
  return (best && getEmpName(best)) || `${airportIcao} ${t('hgr_local_mechanic')}`.trim();
};

const listDrops = async ({ drops }: MaintenanceCompletion): Promise<string> => {
  if (drops.length === 0) return '';
  const items = await window.itemsAPI.getAll().catch(() => []);
  const lines = drops.map((id) => {
    const item = items.find(({ item_id }) => item_id === id);
    return `  • ${(item && getItemName(item)) || id}`;
  });
  return t('hgr_email_maint_drop') + lines.join('\n');
};

const writeMail = async (session: MaintenanceSession, result: MaintenanceCompletion): Promise<NewEmail> => {
  const { acName: name, airportIcao, sessionId, timeMin } = session;
  const values = {
    name,
    cost: session.cost.toLocaleString(getIntlLocale()),
    time: fill(t('hgr_email_maint_time_fmt'), { n: timeMin }),
    drop: await listDrops(result),
  };
  return {
    type: 'MAINTENANCE',
    from_name: nameSender(result, airportIcao),
    subject: fill(t('hgr_email_maint_subject'), values),
    body: fill(t('hgr_email_maint_body'), values),
    auto_delete: 1,
    delete_trigger: `MAINTENANCE:${sessionId}`,
    related_icao: airportIcao || null,
  };
};

const complete = async (session: MaintenanceSession): Promise<boolean> => {
  const { localId, sessionId } = session;
  const before = findAircraft(localId);
  let result = session.completionResult;
  if (!result) {
    const answer = await window.v1API.maintenanceComplete(sessionId);
    if (!answer.ok) return false;
    result = answer.data;
  }
  refreshMovementProjection();
  const aircraft = findAircraft(localId) ?? before;
  // The server's answer is kept until the mail is saved: whatever breaks off here begins anew.
  await window.emailsAPI.add(await writeMail(session, result));
  window.dispatchEvent(new Event('wl:email-added'));
  await window.v1API.maintenanceCompleteLocalAck(sessionId);
  removeMaintenanceSession(localId, sessionId);
  if (!aircraft) return true;
  const ac = formatAircraftLabel(aircraft);
  if (result.session.instant) logMaintenanceInstant(ac);
  else useEventLogStore.getState().addEvent('maintenance', fill(t('evlog_maint_complete'), { ac }));
  return true;
};

/** True once the player has been told. */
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
  else retryAt.set(sessionId, Date.now() + RETRY_AFTER_MS);
  return isCompleted;
};

export const pollMaintenanceCompletion = (now = getUtcNow()): void => {
  for (const aircraft of usePlayerStore.getState().aircraft) {
    const { id } = aircraft;
    const isIn = isInWorkshop(aircraft);
    const known = useMaintenanceStore.getState().maintenanceSessions[id];
    const stored = known ? null : persistedSession(id);
    // The page was loaded since.
    const session = known ?? (stored && isIn ? recordMaintenanceSession(stored, stored) : stored);
    if (!session || !(isIn || session.completionResult)) continue;
    const isDue = session.completionResult || now - session.startMs >= session.totalMs;
    if (isDue && Date.now() >= (retryAt.get(session.sessionId) ?? 0)) void completeMaintenanceFromStoredEntry(id);
  }
};

export const followMaintenance = (): (() => void) => {
  pollMaintenanceCompletion();
  const timer = setInterval(pollMaintenanceCompletion, POLL_INTERVAL_MS);
  return () => clearInterval(timer);
};
