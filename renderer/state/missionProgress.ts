/** Converts the progress of the mission between the store and the save. */
import {
  allowCrewFlightsBeforeTakeoff,
  DEFAULT_AI_PROGRESS_GATE,
  RESTORED_LEGACY_AI_PROGRESS_GATE,
  restoreAiProgressGate,
} from '../../rules/autonomous/crewFlightsDuringPlayerMission.ts';
import { restoreMissionXpTiming } from '../../rules/flight/flightTimeEarningXp.ts';
import {
  DEFAULT_FLIGHT_VALIDATION,
  LEGACY_FLIGHT_VALIDATION_DURABILITY_INTERVAL_MS,
} from '../../rules/flight/resumableFlightValidation.ts';
import type { ActiveMission } from '../../rules/records/mission.ts';
import type {
  CrewFlightPermission,
  FlightReportedToServer,
  FlightValidation,
  LandingDetection,
  MissionProgressParts,
  SettlementPrep,
  StoredMissionProgress,
} from '../../rules/records/missionProgress.ts';
import { missionProgressShape } from '../../rules/records/missionShapes.ts';
import { parseAndCheckJson } from '../../rules/valueShapes.ts';

export interface MissionProgress extends MissionProgressParts {
  readonly aiProgressGate: CrewFlightPermission;
  /** The flight as the player has reported it. Null before the report, and again when the server refuses the report for good. */
  readonly report: FlightReportedToServer | null;
}

export const createEmptyMissionProgress = (gate: CrewFlightPermission = DEFAULT_AI_PROGRESS_GATE): MissionProgress => ({
  climbState: { belowSince: null, latched: false },
  landingBgm: { prevOnGround: null, touchdownAt: null, played: false },
  landingDetection: { prevOnGround: null, flightStartAt: null, touchdownFpm: 0, touchdownGForce: null },
  missionGForce: {
    maxObserved: 1,
    maxFpmObserved: 0,
    elapsedStarted: false,
    elapsedSeconds: 0,
    maxObservedElapsedSeconds: null,
    maxFpmElapsedSeconds: null,
    landingFpmElapsedSeconds: null,
  },
  rewardTiming: { depGreenAt: null, completeBtnActivatedAt: null, lastConnAt: null },
  weatherSnapshots: { departure: null, arrival: null },
  settlementPrep: { requested: false, ready: false, settlement: null, blockedCode: null },
  flightValidation: { ...DEFAULT_FLIGHT_VALIDATION },
  aiProgressGate: { ...gate },
  report: null,
});

export const startMissionProgress = (acceptedAt: number, gate = allowCrewFlightsBeforeTakeoff(acceptedAt)): MissionProgress => {
  const progress = createEmptyMissionProgress(gate);
  return { ...progress, rewardTiming: { ...progress.rewardTiming, lastConnAt: acceptedAt } };
};

export const serializeMissionProgress = ({ aiProgressGate: gate, ...progress }: MissionProgress): string =>
  JSON.stringify({
    climbState: progress.climbState,
    landingBgm: progress.landingBgm,
    landingDetection: progress.landingDetection,
    missionGForce: progress.missionGForce,
    rewardTiming: progress.rewardTiming,
    weatherSnapshots: progress.weatherSnapshots,
    settlementPrep: progress.settlementPrep,
    flightValidation: progress.flightValidation,
    report: progress.report,
    preflightGraceRemainingSec: gate.preflightGraceRemainingSec,
    preflightGraceExpiresAt: gate.preflightGraceExpiresAt,
    postArrivalGraceRemainingSec: gate.postArrivalGraceRemainingSec,
    postArrivalGraceGranted: gate.postArrivalGraceGranted,
    postArrivalGraceStartedAt: gate.postArrivalGraceStartedAt,
    aiProgressBlockedByInvalidResume: gate.blockedByInvalidResume,
  } satisfies StoredMissionProgress);

/** Returns the progress of a mission that has just been accepted, as JSON for the save. */
export const initialMissionProgressJson = (acceptedAt: number = Date.now()): string =>
  serializeMissionProgress(startMissionProgress(acceptedAt));

/** Decides about a flight that the save holds both as crashed and as ready to be paid: whichever came first counts. */
const decideCrash = (landing: LandingDetection, prep: SettlementPrep): Partial<MissionProgress> => {
  if (!prep.ready || !landing.crashDetected) return {};
  const { crashDetectedAt, ...landed } = landing;
  return crashDetectedAt !== undefined && prep.confirmedAt !== undefined && crashDetectedAt < prep.confirmedAt
    ? { settlementPrep: { ...prep, ready: false, settlement: null, blockedCode: 'FLIGHT_CRASHED' } }
    : { landingDetection: { ...landed, crashDetected: false } };
};

const restoreValidation = (stored: Partial<FlightValidation> = {}): FlightValidation => {
  const validation = { ...DEFAULT_FLIGHT_VALIDATION, ...stored };
  const { lastValidatedAt } = validation;
  if ('restartWindowAnchorAt' in stored || lastValidatedAt === null) return validation;
  return { ...validation, restartWindowAnchorAt: lastValidatedAt + LEGACY_FLIGHT_VALIDATION_DURABILITY_INTERVAL_MS };
};

const restoreReport = ({ report }: StoredMissionProgress, now: MissionProgress): FlightReportedToServer | null => {
  const { landingDetection, rewardTiming } = createEmptyMissionProgress();
  if (report) {
    return { ...report, landing: { ...landingDetection, ...report.landing }, timing: { ...rewardTiming, ...report.timing } };
  }
  // Old saves hold no report. If such a save holds a final flight time (`settledSec`), the player had reported the flight.
  const { settlementPrep: price, landingDetection: landing, rewardTiming: timing } = now;
  const isReported = price.ready && typeof timing.xpTiming?.settledSec === 'number';
  return isReported ? { at: Date.now(), grade: price.settlement?.landing_grade ?? 'Firm', landing, timing } : null;
};

const restore = (stored: StoredMissionProgress, mission: ActiveMission): MissionProgress => {
  const defaults = createEmptyMissionProgress();
  const climbState = { ...defaults.climbState, ...stored.climbState };
  const landingDetection = { ...defaults.landingDetection, ...stored.landingDetection };
  const missionGForce = { ...defaults.missionGForce, ...stored.missionGForce };
  const rewardTiming = { ...defaults.rewardTiming, ...stored.rewardTiming };
  const prepared = { ...defaults.settlementPrep, ...stored.settlementPrep };
  // If the save marks the pay as ready but doesn't hold it, the server has to compute the pay again.
  const settlementPrep = prepared.ready && !prepared.settlement ? { ...prepared, ready: false, requested: true } : prepared;
  const flew = rewardTiming.depGreenAt !== null || landingDetection.flightStartAt !== null;
  const progress: MissionProgress = {
    ...defaults,
    climbState: climbState.latched ? climbState : { ...climbState, belowSince: null },
    landingBgm: { ...defaults.landingBgm, ...stored.landingBgm },
    missionGForce,
    rewardTiming: {
      ...rewardTiming,
      xpTiming: restoreMissionXpTiming(stored.rewardTiming?.xpTiming, flew, missionGForce.elapsedSeconds),
    },
    weatherSnapshots: { ...defaults.weatherSnapshots, ...stored.weatherSnapshots },
    flightValidation: restoreValidation(stored.flightValidation),
    aiProgressGate: restoreAiProgressGate(stored, mission, Date.now()),
    landingDetection,
    settlementPrep,
    ...decideCrash(landingDetection, settlementPrep),
  };
  return { ...progress, report: restoreReport(stored, progress) };
};

/** Reads the progress of the mission from `stored`, the JSON text in the save. */
export const restoreMissionProgress = (stored: string | null, mission: ActiveMission): MissionProgress => {
  const progress = parseAndCheckJson(stored, missionProgressShape);
  // If the text can't be read, the flight goes on with empty progress. Otherwise the mission would be lost.
  return progress ? restore(progress, mission) : createEmptyMissionProgress(RESTORED_LEGACY_AI_PROGRESS_GATE);
};
