/** Hands each sample to `judgeLanding`, and stores the verdict. */
import { initialLandingMemory, judgeLanding } from '../../rules/flight/landingJudge.ts';
import { NORMAL_POLL_MS } from '../../rules/flight/touchdownMeasures.ts';
import type { CrashEvidence } from '../../rules/records/missionCrash.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { isSimulatorPaused, useSimConnectStore } from '../state/simConnectStore.ts';
import { deriveLandingGrade, identifyLandingAircraft } from './landingGrades.ts';
import { useUnsavedFlightState } from './unsavedFlightState.ts';

interface Needs {
  readonly failFlightCrash: (evidence: CrashEvidence) => unknown;
  readonly getMissionElapsedSeconds: () => number | null;
}

export const createLandingWatch = ({ failFlightCrash, getMissionElapsedSeconds }: Needs) => {
  let memory = initialLandingMemory;

  const remember = (next: typeof memory): void => {
    const { pollMs } = memory;
    memory = next;
    if (next.pollMs !== null && next.pollMs !== pollMs) void window.simAPI?.setPollRate(next.pollMs);
  };

  /** Stops watching for a landing, and lets the simulator send its samples at the usual rate again. */
  const end = (): void => {
    remember({ ...initialLandingMemory, pollMs: memory.pollMs && NORMAL_POLL_MS });
    memory = initialLandingMemory;
  };

  const judge = (): void => {
    const mission = useMissionStore.getState();
    const { flightData: sample } = useSimConnectStore.getState();
    const { arrivalLandingEligible, landedAt, landingGrade } = useUnsavedFlightState.getState();
    const { activeMission, changeProgress, setCanComplete, recordLandingFpmAtElapsed, saveProgressSnapshot } = mission;
    if (!activeMission) {
      end();
      return;
    }
    const shown = { arrivalLandingEligible, landedAt, landingGrade };
    const verdict = judgeLanding(memory, sample, {
      isCheckRide: activeMission.isCheckRide === true,
      phase: mission.phase,
      validation: mission.flightValidation,
      price: mission.settlementPrep,
      landing: mission.landingDetection,
      shown,
      canComplete: mission.canComplete,
      aircraft: identifyLandingAircraft(),
      gradeOf: (fpm) => deriveLandingGrade(fpm, identifyLandingAircraft() ?? null),
      isPaused: isSimulatorPaused(),
      now: performance.now(),
      wallNow: Date.now(),
    });

    remember(verdict.memory);
    changeProgress('landingDetection', verdict.landing);
    if (verdict.shown !== shown) useUnsavedFlightState.setState(verdict.shown);
    if (verdict.canComplete !== mission.canComplete) setCanComplete(verdict.canComplete);
    const elapsed = verdict.isMeasured ? getMissionElapsedSeconds() : null;
    if (elapsed !== null) recordLandingFpmAtElapsed(elapsed);
    if (verdict.crash) failFlightCrash(verdict.crash);
    if (verdict.mustSave) void saveProgressSnapshot();
  };

  return {
    judge,
    /** Forgets the last landing. To be called when the way back of a round trip begins. */
    beginLeg: (): void => remember({ ...initialLandingMemory, pollMs: memory.pollMs }),
    end,
  };
};
