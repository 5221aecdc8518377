import { computeVisualStep, getPhaseStepState, isPhaseLineDone, phaseLabelKeys } from '../../rules/flight/flightProgressBar.ts';
import { isOnFirstLeg } from '../../rules/flight/rulesByMissionPhase.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { useSimConnectStore } from '../state/simConnectStore.ts';
import { t } from '../texts/texts.ts';
import { useUnsavedFlightState } from './unsavedFlightState.ts';
import './phaseRow.css';

/** Shows the phases of the flight in a row, and marks the current one and the next. */
export const PhaseRow = () => {
  const phase = useMissionStore((store) => store.phase);
  const climbState = useMissionStore((store) => store.climbState);
  const isFirstLeg = useMissionStore(({ activeMission }) => isOnFirstLeg(activeMission));
  const canComplete = useMissionStore((store) => store.canComplete);
  const isCompleting = useUnsavedFlightState((flight) => flight.isCompleting);
  // The selector returns only the step, so that the row isn't rendered again with every sample.
  const visualStep = useSimConnectStore(({ flightData }) => computeVisualStep(phase, flightData ?? {}, climbState));
  const isOver = canComplete || isCompleting;
  return (
    <ol className="phase-row">
      {phaseLabelKeys(isFirstLeg).map((label, step) => {
        const state = getPhaseStepState(step, visualStep, phase, isOver);
        return (
          <li
            key={label}
            className={`${state}${isPhaseLineDone(step, visualStep, isOver) ? ' reached' : ''}`}
            aria-current={state === 'current' ? 'step' : undefined}
          >
            {t(label)}
            {state === 'current' && <span className="phase-pulse" />}
          </li>
        );
      })}
    </ol>
  );
};
