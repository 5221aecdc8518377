import { useEffect, useEffectEvent } from 'react';
import { createPortal } from 'react-dom';
import type { ActiveMission as Mission } from '../../rules/records/mission.ts';
import { startCrewRuntime } from '../autonomous/crewRuntime.ts';
import { startFlightSession } from '../flight/flightSession.ts';
import { useMissionStore } from '../state/missionStore.ts';
import './activeMission.css';
import { AircraftBanner } from './AircraftBanner.tsx';
import { CrewFlightPopup } from './CrewFlightPopup.tsx';
import { DisconnectWarning, FlightActions } from './FlightActions.tsx';
import { FlightDialogs, WrongCategory } from './FlightDialogs.tsx';
import { FlightFigures } from './FlightFigures.tsx';
import { FlightPlanPanel } from './FlightPlanPanel.tsx';
import { MissionBrief } from './MissionBrief.tsx';
import { MissionHeader } from './MissionHeader.tsx';
import { MissionMap } from './MissionMap.tsx';
import type { MissionFailure } from './missionFailure.ts';
import { PhaseRow } from './PhaseRow.tsx';
import { RewardPanel } from './RewardPanel.tsx';
import { RoundTripCriteria } from './RoundTripCriteria.tsx';
import { CompletionDialog } from './settlement/CompletionDialog.tsx';
import { ShownMission } from './useShownMission.ts';

interface ActiveMissionProps {
  /** The mission's tab is in front. Hidden, the flight goes on. */
  readonly isActive: boolean;
  /** The failure whose notice shows: its mission stays in view after the store has dropped it. */
  readonly failure: MissionFailure | null;
  /** Called before the store drops the mission. */
  readonly onMissionFailed: (failure: MissionFailure) => void;
  /** The player gave the mission up: back to the board. */
  readonly onBack: () => void;
  /** He has seen what the flight brought: the board behind, the home screen in front. */
  readonly onComplete: () => void;
}

interface FlightProps extends Omit<ActiveMissionProps, 'failure'> {
  readonly mission: Mission;
}

const Flight = ({ mission, isActive, onMissionFailed, onBack, onComplete }: FlightProps) => {
  const fail = useEffectEvent(onMissionFailed);
  useEffect(() => startFlightSession(fail), []);
  useEffect(startCrewRuntime, []);
  return (
    <ShownMission value={mission}>
      <div className="active-mission">
        <MissionHeader />
        <MissionMap key={mission.departure} isActive={isActive} />
        <section className="flight-panel panel">
          <div className="flight-details">
            <AircraftBanner />
            <FlightFigures />
            <FlightPlanPanel />
            <MissionBrief />
            <PhaseRow />
            <DisconnectWarning />
            <RewardPanel />
            <RoundTripCriteria />
          </div>
          <FlightActions isActive={isActive} onBack={onBack} />
        </section>
        <WrongCategory />
        <CrewFlightPopup />
      </div>
      {/* Over the whole window: hidden with this tab, a modal dialog would lock all others. */}
      {createPortal(
        <>
          <FlightDialogs onBack={onBack} />
          <CompletionDialog onComplete={onComplete} />
        </>,
        document.body,
      )}
    </ShownMission>
  );
};

/** The screen of the accepted mission, from the acceptance until its result has been seen. Keep it mounted behind other tabs. */
export const ActiveMission = ({ failure, ...props }: ActiveMissionProps) => {
  const running = useMissionStore(({ activeMission }) => activeMission);
  const mission = running ?? failure?.mission;
  // Each mission begins with a session of its own.
  return mission ? <Flight key={mission.id} mission={mission} {...props} /> : null;
};
