import { useEffect, useEffectEvent } from 'react';
import { createPortal } from 'react-dom';
import type { ActiveMission as Mission } from '../../rules/records/mission.ts';
import { startCrewRuntime } from '../autonomous/crewRuntime.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { Apart } from '../widgets/Boundary.tsx';
import { startFlightSession } from './flightSession.ts';
import './activeMission.css';
import type { MissionFailure } from '../flight/missionFailure.ts';
import { PhaseRow } from '../flight/PhaseRow.tsx';
import { ShownMission } from '../flight/useShownMission.ts';
import { CrewFlightPopup } from '../map/fleet/CrewFlightPopup.tsx';
import { CompletionDialog } from '../settlement/CompletionDialog.tsx';
import { AircraftBanner } from './AircraftBanner.tsx';
import { DisconnectWarning, FlightActions } from './FlightActions.tsx';
import { FlightDialogs, WrongCategory } from './FlightDialogs.tsx';
import { FlightFigures } from './FlightFigures.tsx';
import { FlightPlanPanel } from './FlightPlanPanel.tsx';
import { MissionBrief } from './MissionBrief.tsx';
import { MissionHeader } from './MissionHeader.tsx';
import { MissionMap } from './MissionMap.tsx';
import { RewardPanel, RewardTotal } from './RewardPanel.tsx';
import { RoundTripCriteria } from './RoundTripCriteria.tsx';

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

interface PartProps extends Pick<ActiveMissionProps, 'isActive' | 'onBack' | 'onComplete'> {
  readonly departure: string;
}

interface FlightProps extends Omit<ActiveMissionProps, 'failure'> {
  readonly mission: Mission;
}

const details = {
  aircraft: AircraftBanner,
  figures: FlightFigures,
  plan: FlightPlanPanel,
  brief: MissionBrief,
  phases: PhaseRow,
  disconnected: DisconnectWarning,
  reward: RewardPanel,
};

const belowDetails = { total: RewardTotal, criteria: RoundTripCriteria };

const FlightPanel = (given: PartProps) => (
  <section className="flight-panel panel">
    <div className="flight-details">
      <Apart of="flight" parts={details} as="panel" given={{}} />
    </div>
    <Apart of="flight" parts={belowDetails} as="panel" given={{}} />
    <Apart of="flight" parts={{ actions: FlightActions }} as="panel" given={given} />
  </section>
);

/** The way back of a round trip begins on a new one. */
const LegMap = ({ departure, isActive }: PartProps) => <MissionMap key={departure} isActive={isActive} />;

const Popups = () => (
  <>
    <WrongCategory />
    <CrewFlightPopup />
  </>
);

// Each is named for its area in the screen's grid.
const screen = { header: MissionHeader, map: LegMap, panel: FlightPanel };
const overMap = { map: Popups };
const dialogs = { notice: FlightDialogs, completion: CompletionDialog };

/** The session flies on whatever becomes of the screen: nothing but its parts draws anything. */
const Flight = ({ mission, isActive, onMissionFailed, onBack, onComplete }: FlightProps) => {
  const fail = useEffectEvent(onMissionFailed);
  useEffect(() => startFlightSession(fail), []);
  useEffect(startCrewRuntime, []);
  const given = { isActive, departure: mission.departure, onBack, onComplete };
  return (
    <ShownMission value={mission}>
      <div className="active-mission">
        <Apart of="flight" parts={screen} as="panel" given={given} isGrid />
        <Apart of="flight" parts={overMap} as="panel" given={given} isGrid />
      </div>
      {/* Over the whole window: hidden with this tab, a modal dialog would lock all others. */}
      {createPortal(<Apart of="flight" parts={dialogs} as="dialog" given={given} />, document.body)}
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
