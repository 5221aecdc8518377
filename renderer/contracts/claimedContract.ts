/**
 * Follows the claimed contract: finds it after a restart, begins it once the player is at the departure airport, and drops it if
 * the claim expires.
 */
import { isCompetitiveDepartureReady, isCompetitivePreDeparture } from '../../rules/flight/restrictionsDuringMission.ts';
import { competitiveClaimToMission } from '../../rules/missions/missionFromClaimedContract.ts';
import type { CompetitiveClaim } from '../../rules/records/competitiveContracts.ts';
import { readRefusalCode } from '../../rules/serverRefusalReason.ts';
import { parseServerTimeMs } from '../../rules/times.ts';
import { combineCleanups } from '../combineCleanups.ts';
import { type UnsavedFlightState, useUnsavedFlightState } from '../flight/unsavedFlightState.ts';
import { sendEventWithinPage } from '../state/eventsWithinPage.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { showActiveMission } from '../state/missionTab.ts';
import { findAircraftByServerId, usePlayerStore } from '../state/playerStore.ts';
import { useAuthorityStore } from '../state/serverAndSimulatorStatus.ts';
import { settle } from '../state/settle.ts';
import { changeTab } from '../state/tabsAndSubScreens.ts';
import { checkForUnansweredContractClaim, useUnansweredContractClaim } from '../state/unansweredContractClaim.ts';
import { callAtServerTime } from '../time/callAtServerTime.ts';

const RETRY_MS = 10_000;

/** Watches one condition, such as the departure deadline. `look` is to be called after every change in the stores. */
interface Watch {
  readonly look: () => void;
  readonly stop: () => void;
}

const isReady = (): boolean => useAuthorityStore.getState().status.phase === 'READY';

/**
 * Asks the server which contract the company has claimed. If there is none, `claim` is null. If the request fails, the whole
 * result is null.
 */
export const fetchActiveClaim = (): Promise<{ readonly claim: CompetitiveClaim | null } | null> =>
  settle(window.v1API.competitiveActiveClaim(), {
    done: ({ claim, economy }) => {
      if (economy) usePlayerStore.getState().applyServerEconomy(economy);
      return { claim };
    },
    refused: () => null,
    unanswered: () => null,
  });

const serverAway: UnsavedFlightState['departureError'] = { textKey: 'mas_departure_server_away' };

const beginFlight = (claim: CompetitiveClaim): void => {
  useMissionStore.getState().markCompetitiveStarted(claim);
  useUnsavedFlightState.setState({ departureError: null });
  showActiveMission('competitive');
  changeTab('main');
};

/** Asks the server to begin the flight as soon as the player and the aircraft are at the departure airport. */
const watchDeparture = (): Watch => {
  /**
   * The situation when the server was last asked to begin the flight. The server is asked again only when this text changes. The
   * text contains `failures`, so a request without an answer is repeated.
   */
  let told = '';
  let failures = 0;
  let isOver = false;
  let timer: ReturnType<typeof setTimeout>;

  const look = () => {
    const { activeMission: mission } = useMissionStore.getState();
    const { aircraft, currentAirportIcao } = usePlayerStore.getState();
    if (!mission) failures = 0;
    const isThere = isCompetitiveDepartureReady(mission, currentAirportIcao, aircraft);
    if (!isThere || !mission?.competitiveContractId) return;
    if (!isReady()) {
      told = '';
      if (useUnsavedFlightState.getState().departureError !== serverAway)
        useUnsavedFlightState.setState({ departureError: serverAway });
      return;
    }
    const flown = aircraft.find(({ id }) => id === mission.selectedAircraftId);
    const state = JSON.stringify([mission.id, flown?.status, flown?.ai_status, flown?.hub_move_eta, failures]);
    if (state === told) return;
    told = state;
    void report(mission.id, mission.competitiveContractId);
  };
  const report = async (missionId: string, contractId: string) => {
    const isCurrent = () => {
      const { activeMission } = useMissionStore.getState();
      return !isOver && activeMission?.id === missionId && isCompetitivePreDeparture(activeMission);
    };
    /** Shows why the flight can't begin yet, although the player is at the departure airport. */
    const explain = (departureError: UnsavedFlightState['departureError']) => {
      if (isCurrent()) useUnsavedFlightState.setState({ departureError });
    };
    await settle(window.v1API.competitiveContractStart(contractId), {
      done: (claim) => {
        if (isCurrent()) beginFlight(claim);
      },
      refused: (failure) => explain({ textKey: 'mas_departure_server_failed', values: { code: readRefusalCode(failure) } }),
      unanswered: ({ code }) => {
        explain(code === 'NETWORK_ERROR' ? serverAway : null);
        timer = setTimeout(() => {
          if (!isCurrent()) return;
          failures += 1;
          look();
        }, RETRY_MS);
      },
    });
  };
  const stop = () => {
    isOver = true;
    clearTimeout(timer);
  };
  return { look, stop };
};

/** After the departure deadline, asks the server whether the company still has the contract. */
const watchDeadline = (): Watch => {
  let watched = '';
  let cancel = (): void => undefined;

  const ask = async (mission: string) => {
    const answer = await fetchActiveClaim();
    if (mission !== watched) return;
    if (answer && !answer.claim) {
      useMissionStore.getState().abandonMission();
      sendEventWithinPage('wl:competitive-claim-timeout');
    } else if (answer?.claim?.started_at) beginFlight(answer.claim);
    else {
      const timer = setTimeout(ask, RETRY_MS, mission);
      cancel = () => clearTimeout(timer);
    }
  };
  const look = () => {
    const { activeMission } = useMissionStore.getState();
    const deadline = isReady() && isCompetitivePreDeparture(activeMission) && activeMission?.competitiveDepartureDeadlineAt;
    const mission = deadline ? `${activeMission?.id} ${deadline}` : '';
    if (mission === watched) return;
    watched = mission;
    cancel();
    // A deadline that can't be read counts as passed.
    if (deadline) cancel = callAtServerTime(parseServerTimeMs(deadline), () => void ask(mission));
  };
  const stop = () => {
    watched = '';
    cancel();
  };
  return { look, stop };
};

const RECOVERY = 'competitive-claim-recovery';

const watchUnansweredClaim = (): Watch => {
  let isOver = false;
  let timer: ReturnType<typeof setTimeout>;

  /**
   * Asks the server whether the company has claimed a contract, and makes it the active mission. Returns false when this has to
   * be tried again later.
   */
  const recover = async (): Promise<boolean> => {
    const answer = await fetchActiveClaim();
    if (!answer) return false;
    const { claim } = answer;
    const { activeMission, acceptMission } = useMissionStore.getState();
    if (isOver || activeMission || !claim) return true;
    if (!isReady()) return false;
    const flown = findAircraftByServerId(claim.claimed_aircraft_instance_id);
    if (!flown || !(await acceptMission(competitiveClaimToMission(claim, flown.id)))) return false;
    showActiveMission('competitive');
    return true;
  };
  /**
   * Treats an unexpected error as a failed attempt, which is repeated later. Without this, `finishMissionAcceptance` wouldn't be
   * called, and no mission could be accepted any more.
   */
  const failed = (error: unknown): false => {
    console.error('[contracts] lost claim:', error);
    return false;
  };
  const look = () => {
    const { state } = useUnansweredContractClaim.getState();
    if (state !== 'possible' || !isReady() || !useMissionStore.getState().beginMissionAcceptance(RECOVERY)) return;
    useUnansweredContractClaim.setState({ state: 'asked' });
    void recover()
      .catch(failed)
      .then((isDone) => {
        // If `checkForUnansweredContractClaim` was called meanwhile, the state is "possible" again, and the server is asked once
        // more.
        if (isDone && useUnansweredContractClaim.getState().state === 'asked')
          useUnansweredContractClaim.setState({ state: 'none' });
        useMissionStore.getState().finishMissionAcceptance(RECOVERY);
        if (!isDone && !isOver) timer = setTimeout(checkForUnansweredContractClaim, RETRY_MS);
      });
  };
  const stop = () => {
    isOver = true;
    clearTimeout(timer);
    // If another player signs in next, the page has to ask the server whether their company has claimed a contract.
    checkForUnansweredContractClaim();
  };
  return { look, stop };
};

/** To be called when the mission tab is mounted. Returns the function that stops following the contract. */
export const watchClaimedContract = (): (() => void) => {
  const watches = [watchDeparture(), watchDeadline(), watchUnansweredClaim()];
  const look = () => {
    for (const watch of watches) watch.look();
  };
  const subscriptions = [useMissionStore, usePlayerStore, useAuthorityStore, useUnansweredContractClaim].map((store) =>
    store.subscribe(look),
  );
  look();
  return combineCleanups([...subscriptions, ...watches.map(({ stop }) => stop)]);
};
