/**
 * Begins the mission while the aircraft stands at the departure airport: the server reserves a leased aircraft for the mission,
 * and from then on the crew can't change.
 */
import {
  explainReservationRefusal,
  mustReserveLeasedAircraft,
} from '../../rules/fleet/leasedAircraftReservationBeforeDeparture.ts';
import { isStoppedOnGroundTelemetry } from '../../rules/flight/groundContact.ts';
import { positionOfSample } from '../../rules/flight/resumableFlightValidation.ts';
import { isAtAirport } from '../../rules/flight/rulesByMissionPhase.ts';
import { isMissionTelemetryFresh } from '../../rules/flight/telemetryChecks.ts';
import type { ActiveMission } from '../../rules/records/mission.ts';
import type { V1Failure } from '../../rules/records/server/callResult.ts';
import { runOrLogError } from '../runOrLogError.ts';
import { usePendingCrewAssignStore } from '../state/crewChanges.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { findAircraft } from '../state/playerStore.ts';
import { useAuthorityStore } from '../state/serverAndSimulatorStatus.ts';
import { settle } from '../state/settle.ts';
import { isSimulatorPaused, useSimConnectStore } from '../state/simConnectStore.ts';
import type { TextKey } from '../texts/texts.ts';
import { type UnsavedFlightState, useUnsavedFlightState } from './unsavedFlightState.ts';

const aircraftOf = ({ selectedAircraftId }: ActiveMission) => findAircraft(selectedAircraftId);

/**
 * Returns a string that identifies the mission and the lease of its aircraft. The string also changes when the lease is renewed
 * or ends.
 */
const leaseKey = (mission: ActiveMission): string => {
  const { lease_due_at, lease_renewal_pending } = aircraftOf(mission) ?? {};
  return [mission.token, lease_due_at ?? '', lease_renewal_pending ?? ''].join(':');
};

const isWaiting = ({ id }: ActiveMission): boolean => {
  const { activeMission, phase } = useMissionStore.getState();
  return activeMission?.id === id && phase === 'IDLE';
};

const isStillGrounded = (mission: ActiveMission): boolean => {
  const { departure } = useUnsavedFlightState.getState();
  const { flightData: sample } = useSimConnectStore.getState();
  return (
    isWaiting(mission) &&
    departure !== null &&
    sample !== null &&
    isMissionTelemetryFresh(sample, Date.now()) &&
    !isSimulatorPaused() &&
    isStoppedOnGroundTelemetry(sample.onGround, sample.groundSpeed) &&
    !sample.isSlewActive &&
    isAtAirport(positionOfSample(sample), departure)
  );
};

type Obstacle = UnsavedFlightState['departureError'];

/**
 * What the player reads if the mission can't begin for a reason that the player can remove, or that is only temporary. Null shows
 * no text, because the screen already says that the aircraft must stand still.
 */
const obstacles: Readonly<Record<string, TextKey | null>> = {
  AUTHORITY_NOT_READY: 'mas_departure_server_away',
  LOCAL_PROJECTION_PENDING: 'mas_departure_server_away',
  CREW_NOT_CONFIRMED: 'mas_departure_crew_unconfirmed',
  LEASE_ACCEPTANCE_REQUIRED: 'mas_lease_acceptance_missing',
  DEPARTURE_GROUND_CHECK_REQUIRED: null,
};

const explain = (code: string): Obstacle => {
  // While the server is away, the player reads only that it is away, because any other error might be a consequence of this.
  const cause = useAuthorityStore.getState().status.phase === 'READY' ? code : 'AUTHORITY_NOT_READY';
  const textKey = Object.hasOwn(obstacles, cause) ? obstacles[cause] : undefined;
  if (textKey === null) return null;
  return textKey ? { textKey } : { textKey: 'mas_departure_server_failed', values: { code } };
};

type Say = (obstacle: Obstacle) => void;

export const createDepartureReservation = () => {
  /** The last refusal to reserve a leased aircraft. `key` comes from `leaseKey`, and `why` is the text for the player. */
  let refused: { readonly key: string; readonly why: Obstacle } = { key: '', why: null };
  let followedKey = '';
  let isAsking = false;

  const bindAcceptedLeaseMission = async (mission: ActiveMission, say: Say): Promise<boolean> => {
    const key = leaseKey(mission);
    if (key === refused.key) say(refused.why);
    if (key === refused.key || !isStillGrounded(mission)) return false;
    if (!mustReserveLeasedAircraft(mission, Boolean(aircraftOf(mission)?.lease_due_at))) return true;
    const isSame = () => isWaiting(mission) && leaseKey(mission) === key;
    const refuse = (failure: Pick<V1Failure, 'code' | 'message'>): false => {
      if (!isSame()) return false;
      refused = { key, why: explainReservationRefusal(failure) };
      say(refused.why);
      return false;
    };
    const { token, selectedAircraftId } = mission;
    if (!token || typeof selectedAircraftId !== 'number') return refuse({ code: 'MISSING_ACCEPTED_MISSION_TOKEN' });
    return settle(window.v1API.missionLeaseBind(token, selectedAircraftId), {
      done: () => isSame() && isStillGrounded(mission),
      refused: refuse,
      unanswered: (failure) => {
        say(failure.code === 'NETWORK_ERROR' ? { textKey: 'mas_departure_server_away' } : explainReservationRefusal(failure));
        return false;
      },
    });
  };

  const depart = async (mission: ActiveMission, say: Say): Promise<boolean> => {
    const { token, selectedAircraftId, isCompetitive, isCheckRide } = mission;
    if (isCheckRide) return true;
    const bindLease = () => bindAcceptedLeaseMission(mission, say);
    if (isCompetitive || !token || selectedAircraftId === undefined) return bindLease();
    return usePendingCrewAssignStore.getState().freezeForDeparture({
      offerToken: token,
      aircraftLocalId: selectedAircraftId,
      beforeFreeze: bindLease,
      onRefused: (code) => say(explain(code)),
    });
  };

  return {
    /**
     * Reserves a leased aircraft, fixes the crew, and lets the mission wait for the take-off. If it can't begin, the screen says
     * why, because a player who takes off anyway isn't paid. To be called whenever a sample shows that the aircraft stands there.
     */
    begin: async (): Promise<void> => {
      const { activeMission: mission, setPhase } = useMissionStore.getState();
      if (!mission || isAsking) return;
      isAsking = true;
      let departureError: Obstacle = null;
      const say: Say = (obstacle) => {
        departureError = obstacle;
      };
      const isReady = await runOrLogError('[departure]', () => depart(mission, say));
      isAsking = false;
      if (isReady || isWaiting(mission)) useUnsavedFlightState.setState({ departureError });
      if (isReady && isWaiting(mission)) setPhase('AT_DEPARTURE');
    },
    /** Forgets that the server has refused the lease as soon as the lease changes, so that the game asks again. */
    followLease: (): void => {
      const { activeMission } = useMissionStore.getState();
      const key = activeMission ? leaseKey(activeMission) : '';
      if (key === followedKey) return;
      followedKey = key;
      refused = { key: '', why: null };
      if (useUnsavedFlightState.getState().departureError) useUnsavedFlightState.setState({ departureError: null });
    },
  };
};
