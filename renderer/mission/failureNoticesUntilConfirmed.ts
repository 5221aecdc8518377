/** Shows the notice of a failed mission, also after a restart, until the player has confirmed it. */
import { create } from 'zustand';
import type { MissionCrashNotice } from '../../rules/records/missionCrash.ts';
import { activeMissionShape } from '../../rules/records/missionShapes.ts';
import { parseAndCheckJson } from '../../rules/valueShapes.ts';
import type { MissionFailure } from '../flight/missionFailure.ts';
import { clearAnsweredWish } from '../flight/unansweredWish.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { directFlightIdentity, recordDirectFlightDiagnostic } from '../state/playerFlightDiagnostics.ts';
import { useAuthorityStore } from '../state/serverAndSimulatorStatus.ts';
import { changeTab } from '../state/tabsAndSubScreens.ts';

/** The failure stays here after its mission has ended, until the player has read the notice. */
export const useMissionFailure = create<{ readonly failure: MissionFailure | null }>(() => ({ failure: null }));

const record = (event: 'MISSION_FAILURE_NOTICE' | 'MISSION_FAILURE_ACKNOWLEDGED', { mission, evidence }: MissionFailure) => {
  const { cause, gForce, touchdownFpm } = evidence;
  const context = { ...directFlightIdentity(mission, useMissionStore.getState().phase), marker_reason: cause };
  const landing = event === 'MISSION_FAILURE_NOTICE' ? { g_force: gForce, touchdown_fpm: touchdownFpm } : {};
  recordDirectFlightDiagnostic({ event, context: { ...context, ...landing } });
};

/** Shows the notice. To be called before the store drops the mission, so that the mission's screen stays behind the notice. */
export const showMissionFailure = (failure: MissionFailure): void => {
  record('MISSION_FAILURE_NOTICE', failure);
  clearAnsweredWish();
  useMissionFailure.setState({ failure });
  changeTab('mission');
};

/** The token of the notice that was confirmed last. If the main process sends this notice once more, it is ignored. */
let acknowledgedToken: string | null = null;

export const confirmFailure = async (): Promise<void> => {
  const { failure } = useMissionFailure.getState();
  if (!failure) return;
  const { noticeOfferToken } = failure;
  try {
    if (noticeOfferToken) {
      await window.v1API.acknowledgeMissionCrash(noticeOfferToken);
      acknowledgedToken = noticeOfferToken;
    }
    record('MISSION_FAILURE_ACKNOWLEDGED', failure);
    const { failure: shown } = useMissionFailure.getState();
    const isStillShown = shown === failure || (noticeOfferToken && shown?.noticeOfferToken === noticeOfferToken);
    if (isStillShown) useMissionFailure.setState({ failure: null });
  } catch (error) {
    console.error('[mission-failure] acknowledgment failed', error);
  }
};

const receiveNotice = (notice: MissionCrashNotice | null): void => {
  if (!notice || notice.offerToken === acknowledgedToken) return;
  const { offerToken, evidence, reputationDelta } = notice;
  const mission = parseAndCheckJson(notice.missionJson, activeMissionShape);
  if (!mission) console.error('[mission-failure] restore failed: unreadable mission');
  const { activeMission, abandonMission } = useMissionStore.getState();
  if (mission?.token !== offerToken || (activeMission && activeMission.token !== offerToken)) return;
  showMissionFailure({ mission, evidence, reputationDelta, noticeOfferToken: offerToken });
  if (activeMission) abandonMission();
};

/**
 * Shows the notices that the main process sends. To be called when the save agrees with the server. Returns the function that
 * stops this.
 */
const followNotices = (): (() => void) => {
  const { v1API } = window;
  let isOver = false;
  let wasTold = false;
  const unsubscribe = v1API.onDurableGameplayCompleted((event) => {
    if (event.kind !== 'MISSION_CRASH') return;
    wasTold = true;
    receiveNotice(event.notice);
  });
  const restore = async () => {
    try {
      const notice = await v1API.missionCrashNotice();
      // If the main process has sent a newer notice meanwhile, this one is ignored.
      if (!isOver && !wasTold) receiveNotice(notice);
    } catch (error) {
      if (!isOver) console.error('[mission-failure] restore failed', error);
    }
  };
  void restore();
  return () => {
    isOver = true;
    unsubscribe();
  };
};

/**
 * Shows notices of failed missions while the save agrees with the server. To be called when the mission tab is mounted. Returns
 * the function that stops this.
 */
export const followMissionFailures = (): (() => void) => {
  let stop: (() => void) | null = null;
  const follow = () => {
    const isReady = useAuthorityStore.getState().status.phase === 'READY';
    if (isReady === (stop !== null)) return;
    stop?.();
    stop = isReady ? followNotices() : null;
    if (isReady) return;
    acknowledgedToken = null;
    useMissionFailure.setState({ failure: null });
  };
  follow();
  const unsubscribe = useAuthorityStore.subscribe(follow);
  return () => {
    unsubscribe();
    stop?.();
  };
};
