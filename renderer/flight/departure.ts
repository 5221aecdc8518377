/** The aircraft stands at the departure: the lease is bound and the crew frozen before the mission begins. */

import { bindAcceptedLeaseMission, leaseDepartureErrorText } from '../../rules/fleet/leaseBinding.ts';
import { isStoppedOnGroundTelemetry } from '../../rules/flight/groundContact.ts';
import { isMissionTelemetryFresh } from '../../rules/flight/telemetryChecks.ts';
import type { ActiveMission } from '../../rules/records/mission.ts';
import { usePendingCrewAssignStore } from '../company/assignments/crewCommit.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { useAuthorityStore } from '../state/statusStores.ts';
import { t } from '../texts/texts.ts';
import { isAtAirport } from './checkResume.ts';
import { useFlightScreen } from './flightScreen.ts';
import { isPaused, useSimConnectStore } from './simConnectStore.ts';
import { positionOf } from './trackedFlight.ts';

const aircraftOf = ({ selectedAircraftId }: ActiveMission) =>
  usePlayerStore.getState().aircraft.find(({ id }) => id === selectedAircraftId);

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

export const createDeparture = () => {
  /** The lease that the server has refused for good. */
  let refused = '';

  const bindLease = async (mission: ActiveMission): Promise<boolean> => {
    const key = leaseKey(mission);
    if (key === refused || !isStillGrounded(mission)) return false;
    const answer = await bindAcceptedLeaseMission(mission, Boolean(aircraftOf(mission)?.lease_due_at), window.v1API);
    if (!isWaiting(mission) || leaseKey(mission) !== key) return false;
    refused = answer.ok || answer.retryable ? '' : key;
    useFlightScreen.setState({ departureError: answer.ok ? '' : leaseDepartureErrorText(answer, t) });
    return answer.ok && isStillGrounded(mission);
  };

  return {
    /** True: the mission may begin. */
    isReady: async (): Promise<boolean> => {
      const { activeMission: mission } = useMissionStore.getState();
      if (!mission || mission.isCheckRide) return true;
      const { token, selectedAircraftId, isCompetitive } = mission;
      if (isCompetitive || !token || selectedAircraftId === undefined) return bindLease(mission);
      const hasDeparted = await usePendingCrewAssignStore.getState().freezeForDeparture({
        offerToken: token,
        aircraftLocalId: selectedAircraftId,
        beforeFreeze: () => bindLease(mission),
      });
      // The pilot has to know that he would fly for nothing.
      const isServerAway = useAuthorityStore.getState().status.phase !== 'READY';
      if (!hasDeparted && isServerAway && isStillGrounded(mission)) {
        useFlightScreen.setState({ departureError: leaseDepartureErrorText({ ok: false, code: 'AUTHORITY_NOT_READY' }, t) });
      }
      return hasDeparted;
    },
    /** The mission or its lease is another one now. */
    forgetRefusal: (): void => {
      refused = '';
      if (useFlightScreen.getState().departureError) useFlightScreen.setState({ departureError: '' });
    },
    leaseKey: (): string => {
      const { activeMission } = useMissionStore.getState();
      return activeMission ? leaseKey(activeMission) : '';
    },
  };
};
