/** Ends a mission whose crash the server has recorded, and keeps a notice about it until the player has confirmed the notice. */
import type { Database } from 'better-sqlite3';
import type { CrashEvidence, MissionCrashNotice } from '../../rules/records/missionCrash.ts';
import type { ServerReplyData } from '../../rules/records/server/calls.ts';
import { fieldsOf, isNumber } from '../readUntypedValues.ts';
import { writeGameProgress } from '../save/gameProgressValues.ts';
import { clearMatchingActiveMission, isReadyMatchingActiveMission, readStoredMissionCrewState } from '../save/storedMission.ts';

const NOTICE_KEY = 'wl_mission_crash_notice';

const causes: readonly unknown[] = ['CRASH', 'SIMULATOR', 'IMPACT', 'TOUCHDOWN'] satisfies CrashEvidence['cause'][];

export const sanitizeCrashEvidence = (given: unknown): CrashEvidence => {
  const { cause, gForce, touchdownFpm } = fieldsOf(given);
  return {
    cause: causes.includes(cause) ? (cause as CrashEvidence['cause']) : 'CRASH',
    ...(isNumber(gForce) && { gForce }),
    ...(isNumber(touchdownFpm) && { touchdownFpm }),
  };
};

/** Returns the notice about the latest crash, even if the player has already confirmed it. */
const readNotice = (db: Database): MissionCrashNotice | null => {
  const stored = db.prepare<[string], string>('SELECT value FROM game_progress WHERE key = ?').pluck().get(NOTICE_KEY);
  try {
    const { offerToken, missionJson, evidence, reputationDelta, acknowledged } = fieldsOf(JSON.parse(stored ?? 'null'));
    if (typeof offerToken !== 'string' || typeof missionJson !== 'string' || !isNumber(reputationDelta)) return null;
    const notice = { offerToken, missionJson, evidence: sanitizeCrashEvidence(evidence), reputationDelta };
    return acknowledged === true ? { ...notice, acknowledged } : notice;
  } catch {
    // A notice that can't be read counts as none, and the next crash replaces it.
    return null;
  }
};

const writeNotice = (db: Database, notice: MissionCrashNotice): void => writeGameProgress(db, NOTICE_KEY, JSON.stringify(notice));

export const readCrashNoticeToShow = (db: Database): MissionCrashNotice | null => {
  const notice = readNotice(db);
  return notice?.acknowledged ? null : notice;
};

export const acknowledgeCrashNotice = (db: Database, offerToken: string): void => {
  const notice = readNotice(db);
  if (notice?.offerToken === offerToken) writeNotice(db, { ...notice, acknowledged: true });
};

/** The report of a crash, which is queued until the server has answered it. */
export type AircraftCrashReport = {
  readonly offer_token: string;
  readonly aircraft_instance_id: string;
  readonly missionJson: string;
  readonly evidence: CrashEvidence;
};

/** Ends the crashed mission. Returns the notice to show, or null when the player has confirmed it or flies another mission. */
export const finalizeMissionCrash = (
  db: Database,
  { offer_token: offerToken, missionJson, evidence }: AircraftCrashReport,
  { reputation_delta: reputationDelta }: Pick<ServerReplyData<'POST /v1/missions/fail'>, 'reputation_delta'>,
): MissionCrashNotice | null => {
  const finalize = db.transaction(() => {
    const { mission } = readStoredMissionCrewState(db);
    if (mission && mission.token !== offerToken) return null;
    if (isReadyMatchingActiveMission(db, offerToken)) throw new Error('CRASH_READY_CONFLICT');
    const known = readNotice(db);
    const isKnown = known?.offerToken === offerToken;
    const notice: MissionCrashNotice = isKnown ? known : { offerToken, missionJson, evidence, reputationDelta };
    if (!isKnown) writeNotice(db, notice);
    clearMatchingActiveMission(db, { kind: 'offer', value: offerToken });
    return notice.acknowledged ? null : notice;
  });
  return finalize.immediate();
};
