/** Stores a crash as soon as the simulator reports it, even if no window is open. */
import type { Database } from 'better-sqlite3';
import { CRASH_FAILS_MISSION_FROM_PLAYER_LEVEL, canJudgeMissionCrash } from '../../rules/flight/crashJudgement.ts';
import { canEventEndFlight } from '../../rules/flight/flightStage.ts';
import type { SimCrashSignal } from '../../rules/records/simulatorMessages.ts';
import { readStoredMissionCrewState, storeMissionProgress } from '../save/storedMission.ts';
import type { SharedServices } from '../services/sharedServices.ts';
import { mergeFlightSafetyProgress, readSubMillisecondClock } from './mergeFlightProgressFromPage.ts';

type CrashRecordServices = Pick<SharedServices, 'save' | 'clock'>;

/** Whether the stored flight has crashed. A crash that came after the flight was settled doesn't count. */
export const storedFlightCrashed = (db: Database, offerToken: string): boolean => {
  const { mission, progress } = readStoredMissionCrewState(db);
  if (mission?.token !== offerToken) return false;
  return mergeFlightSafetyProgress(progress, progress).progress.landingDetection?.crashDetected === true;
};

const readLevel = (db: Database): number =>
  db.prepare<[], number>('SELECT level FROM user_status WHERE id = 1').pluck().get() ?? 0;

export const createCrashRecorder = ({ save, clock }: CrashRecordServices) => ({
  storedFlightCrashed: (offerToken: string) => storedFlightCrashed(save.getGameStateDb(), offerToken),

  /**
   * Returns true when the flight has crashed, and false when the signal is invalid or belongs to an earlier flight. Returns
   * undefined when the page has to decide whether the crash counts.
   */
  recordSimulatorCrash: ({ occurredAt }: SimCrashSignal): boolean | undefined => {
    const db = save.getGameStateDb();
    const flight = readStoredMissionCrewState(db);
    const { mission, phase, progress } = flight;
    if (!mission || phase === 'IDLE' || phase === 'COMPLETED') return undefined;
    const { landingDetection: landing, flightValidation } = progress ?? {};
    const armedAt = landing?.crashArmedAt ?? Number.NEGATIVE_INFINITY;
    if (!Number.isFinite(occurredAt) || occurredAt > clock.now() || occurredAt < armedAt) return false;
    if (!canEventEndFlight('crash', flight)) return undefined;
    const isJudged =
      canJudgeMissionCrash(phase, flightValidation, occurredAt) && readLevel(db) >= CRASH_FAILS_MISSION_FROM_PLAYER_LEVEL;
    if (!mission.isCheckRide && !isJudged) return undefined;
    if (landing?.crashDetected) return true;
    const crash = { crashDetected: true, crashDetectedAt: readSubMillisecondClock(), touchdownValid: false };
    storeMissionProgress(db, { ...progress, landingDetection: { ...landing, ...crash } });
    return true;
  },
});
