/** The aircraft stands at the departure: the lease is bound and the crew frozen before the mission begins. */
import { explainLeaseRefusal, needsLeaseBinding } from '../../rules/fleet/leaseBinding.ts';
import { positionOf } from '../../rules/flight/flightValidation.ts';
import { isStoppedOnGroundTelemetry } from '../../rules/flight/groundContact.ts';
import { isMissionTelemetryFresh } from '../../rules/flight/telemetryChecks.ts';
import type { ActiveMission } from '../../rules/records/mission.ts';
import type { V1Failure } from '../../rules/records/server/result.ts';
import { usePendingCrewAssignStore } from '../state/crewCommit.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { findAircraft } from '../state/playerStore.ts';
import { settle } from '../state/settle.ts';
import { isPaused, useSimConnectStore } from '../state/simConnectStore.ts';
import { useAuthorityStore } from '../state/statusStores.ts';
import type { TextKey } from '../texts/texts.ts';
import { type FlightScreen, useFlightScreen } from './flightScreen.ts';
import { isAtAirport } from './trackedFlight.ts';

const aircraftOf = ({ selectedAircraftId }: ActiveMission) => findAircraft(selectedAircraftId);

/** Another one as soon as the lease has been renewed or returned. */
const leaseKey = (mission: ActiveMission): string => {
  const { lease_due_at, lease_renewal_pending } = aircraftOf(mission) ?? {};
  return [mission.token, lease_due_at ?? '', lease_renewal_pending ?? ''].join(':');
};

const isWaiting = ({ token }: ActiveMission): boolean => {
  const { activeMission, phase } = useMissionStore.getState();
  return activeMission?.token === token && phase === 'IDLE';
};

const isStillGrounded = (mission: ActiveMission): boolean => {
  const { departure } = useFlightScreen.getState();
  const { flightData: sample } = useSimConnectStore.getState();
  return (
    isWaiting(mission) &&
    departure !== null &&
    sample !== null &&
    isMissionTelemetryFresh(sample, Date.now()) &&
    !isPaused() &&
    isStoppedOnGroundTelemetry(sample.onGround, sample.groundSpeed) &&
    !sample.isSlewActive &&
    isAtAirport(positionOf(sample), departure)
  );
};

type Obstacle = FlightScreen['departureError'];

/** What the player waits for, or can do something about. A missing ground check says itself: the aircraft has to stand. */
const obstacles: Readonly<Record<string, TextKey | null>> = {
  AUTHORITY_NOT_READY: 'mas_departure_server_away',
  LOCAL_PROJECTION_PENDING: 'mas_departure_server_away',
  CREW_NOT_CONFIRMED: 'mas_departure_crew_unconfirmed',
  LEASE_ACCEPTANCE_REQUIRED: 'mas_lease_acceptance_missing',
  DEPARTURE_GROUND_CHECK_REQUIRED: null,
};

const explain = (code: string): Obstacle => {
  // Whatever else is missing comes with the server.
  const cause = useAuthorityStore.getState().status.phase === 'READY' ? code : 'AUTHORITY_NOT_READY';
  const textKey = Object.hasOwn(obstacles, cause) ? obstacles[cause] : undefined;
  if (textKey === null) return null;
  return textKey ? { textKey } : { textKey: 'mas_departure_server_failed', values: { code } };
};

type Say = (obstacle: Obstacle) => void;

export const createDeparture = () => {
  /** The lease that the server has refused for good, and why. */
  let refused: { readonly key: string; readonly why: Obstacle } = { key: '', why: null };

  const bindAcceptedLeaseMission = async (mission: ActiveMission, say: Say): Promise<boolean> => {
    const key = leaseKey(mission);
    if (key === refused.key) say(refused.why);
    if (key === refused.key || !isStillGrounded(mission)) return false;
    if (!needsLeaseBinding(mission, Boolean(aircraftOf(mission)?.lease_due_at))) return true;
    const isSame = () => isWaiting(mission) && leaseKey(mission) === key;
    const refuse = (failure: Pick<V1Failure, 'code' | 'message'>): false => {
      if (!isSame()) return false;
      refused = { key, why: explainLeaseRefusal(failure) };
      say(refused.why);
      return false;
    };
    const { token, selectedAircraftId } = mission;
    if (!token || typeof selectedAircraftId !== 'number') return refuse({ code: 'MISSING_ACCEPTED_MISSION_TOKEN' });
    return settle(window.v1API.missionLeaseBind(token, selectedAircraftId), {
      done: () => isSame() && isStillGrounded(mission),
      refused: refuse,
      unanswered: (failure) => {
        say(failure.code === 'NETWORK_ERROR' ? { textKey: 'mas_departure_server_away' } : explainLeaseRefusal(failure));
        return false;
      },
    });
  };

  const depart = (mission: ActiveMission, say: Say): Promise<boolean> => {
    const { token, selectedAircraftId, isCompetitive } = mission;
    const bindLease = () => bindAcceptedLeaseMission(mission, say);
    if (isCompetitive || !token || selectedAircraftId === undefined) return bindLease();
    // The player is still moving people about: nobody is frozen meanwhile.
    if (usePendingCrewAssignStore.getState().draftOpen) say(explain('CREW_NOT_CONFIRMED'));
    return usePendingCrewAssignStore.getState().freezeForDeparture({
      offerToken: token,
      aircraftLocalId: selectedAircraftId,
      beforeFreeze: bindLease,
      onRefused: (code) => say(explain(code)),
    });
  };

  return {
    /** True: the mission may begin. Otherwise its screen says why not: who took off all the same would fly for nothing. */
    isReady: async (): Promise<boolean> => {
      const { activeMission: mission } = useMissionStore.getState();
      if (!mission || mission.isCheckRide) return true;
      let departureError: Obstacle = null;
      const isReady = await depart(mission, (obstacle) => {
        departureError = obstacle;
      });
      if (isReady || isWaiting(mission)) useFlightScreen.setState({ departureError });
      return isReady;
    },
    /** The mission or its lease is another one now. */
    forgetRefusal: (): void => {
      refused = { key: '', why: null };
      if (useFlightScreen.getState().departureError) useFlightScreen.setState({ departureError: null });
    },
    leaseKey: (): string => {
      const { activeMission } = useMissionStore.getState();
      return activeMission ? leaseKey(activeMission) : '';
    },
  };
};
