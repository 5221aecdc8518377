import { useEffect, useEffectEvent } from 'react';
import { createPortal } from 'react-dom';
import type { ActiveMission as Mission } from '../../rules/records/mission.ts';
import { runCrewMissions } from '../autonomous/runCrewMissions.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { ErrorIsolatedParts } from '../widgets/ErrorBoundary.tsx';
import { startFlightSession } from './flightSession.ts';
import './activeMission.css';
import type { MissionFailure } from '../flight/missionFailure.ts';
import { PhaseRow } from '../flight/PhaseRow.tsx';
import { ShownMissionContext } from '../flight/useShownMission.ts';
import { CrewFlightPopup } from '../map/fleet/CrewFlightPopup.tsx';
import { FlightResultDialog } from '../settlement/FlightResultDialog.tsx';
import { AircraftBanner } from './AircraftBanner.tsx';
import { DisconnectWarning, FlightActions } from './FlightActions.tsx';
import { FlightDialogs, WrongAircraftCategoryWarning } from './FlightDialogs.tsx';
import { FlightFigures } from './FlightFigures.tsx';
import { FlightPlanPanel } from './FlightPlanPanel.tsx';
import { MissionBrief } from './MissionBrief.tsx';
import { MissionHeader } from './MissionHeader.tsx';
import { MissionMap } from './MissionMap.tsx';
import { RewardPanel, RewardTotal } from './RewardPanel.tsx';
import { RoundTripFirstLegTasks } from './RoundTripFirstLegTasks.tsx';

interface ActiveMissionProps {
  /** Whether the player sees this screen. The flight goes on while the screen is hidden. */
  readonly isActive: boolean;
  /**
   * The failure whose notice is open. Until the notice is closed, the failed mission stays on the screen, even if the store has
   * dropped the mission.
   */
  readonly failure: MissionFailure | null;
  /** Called when the mission has failed, before the store drops it. */
  readonly onMissionFailed: (failure: MissionFailure) => void;
  /** Called when the player has given the mission up. */
  readonly onBack: () => void;
  /** Called when the player has seen the result of the flight. */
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

const belowDetails = { total: RewardTotal, criteria: RoundTripFirstLegTasks };

const FlightPanel = (given: PartProps) => (
  <section className="flight-panel panel">
    <div className="flight-details">
      <ErrorIsolatedParts of="flight" parts={details} as="panel" given={{}} />
    </div>
    <ErrorIsolatedParts of="flight" parts={belowDetails} as="panel" given={{}} />
    <ErrorIsolatedParts of="flight" parts={{ actions: FlightActions }} as="panel" given={given} />
  </section>
);

/** Shows the map of the current leg. The key makes React create a new map for the way back of a round trip. */
const LegMap = ({ departure, isActive }: PartProps) => <MissionMap key={departure} isActive={isActive} />;

const Popups = () => (
  <>
    <WrongAircraftCategoryWarning />
    <CrewFlightPopup />
  </>
);

// The keys are the names of the areas in the screen's grid.
const screen = { header: MissionHeader, map: LegMap, panel: FlightPanel };
const overMap = { map: Popups };
const dialogs = { notice: FlightDialogs, completion: FlightResultDialog };

/**
 * Follows the player's flight with `startFlightSession`. Each part of the screen is wrapped in `ErrorIsolatedParts`, so that an
 * error in one part can't end the session.
 */
const Flight = ({ mission, isActive, onMissionFailed, onBack, onComplete }: FlightProps) => {
  const fail = useEffectEvent(onMissionFailed);
  useEffect(() => startFlightSession(fail), []);
  useEffect(runCrewMissions, []);
  const given = { isActive, departure: mission.departure, onBack, onComplete };
  return (
    <ShownMissionContext value={mission}>
      <div className="active-mission">
        <ErrorIsolatedParts of="flight" parts={screen} as="panel" given={given} isGrid />
        <ErrorIsolatedParts of="flight" parts={overMap} as="panel" given={given} isGrid />
      </div>
      {/* A modal dialog that is hidden with this tab would lock all other tabs, so dialogs are drawn outside the tab. */}
      {createPortal(<ErrorIsolatedParts of="flight" parts={dialogs} as="dialog" given={given} />, document.body)}
    </ShownMissionContext>
  );
};

/**
 * Shows the accepted mission until the player has seen its result. It stays mounted behind other tabs, because unmounting it
 * would end the flight.
 */
export const ActiveMission = ({ failure, ...props }: ActiveMissionProps) => {
  const running = useMissionStore(({ activeMission }) => activeMission);
  const mission = running ?? failure?.mission;
  // With this key, React creates a new `Flight` for each mission.
  return mission ? <Flight key={mission.id} mission={mission} {...props} /> : null;
};
