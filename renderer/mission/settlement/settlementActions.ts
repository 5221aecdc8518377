/** What the flight and its screen ask for once the aircraft is down: first the price of the flight, then its pay. */
import { isArrivalPrepareGroundContact } from '../../../rules/flight/groundContact.ts';
import { isMissionTelemetryFresh } from '../../../rules/flight/telemetryChecks.ts';
import type { ActiveMission } from '../../../rules/records/mission.ts';
import type { ReceivedFlightData } from '../../../rules/records/telemetry.ts';
import { hasCurrentArrivalCompletionEligibility } from '../../flight/arrivalEligibility.ts';
import { useFlightScreen } from '../../flight/flightScreen.ts';
import { currentLandingGrade } from '../../flight/landingGrades.ts';
import { isPaused, useSimConnectStore } from '../../flight/simConnectStore.ts';
import { useMissionStore } from '../../state/missionStore.ts';
import { passCheckRide } from './checkRidePass.ts';
import { completeFlight } from './completeFlight.ts';
import { useCompletion } from './completion.ts';

const COUNTED_AT_CLICK = 'COMPLETE_CLICK_V1';

/** A claimed contract counts only once the server has seen it begin. */
const isUnstarted = ({ isCompetitive, competitiveStartedAt }: ActiveMission): boolean =>
  isCompetitive === true && !competitiveStartedAt;

/** The newest sample itself shows the aircraft rolling out. That it does so at the arrival, the caller has checked. */
const isRollingOut = (rollout: ReceivedFlightData | undefined): boolean => {
  const { flightData } = useSimConnectStore.getState();
  return (
    rollout !== undefined &&
    rollout === flightData &&
    !isPaused() &&
    isMissionTelemetryFresh(rollout, Date.now()) &&
    isArrivalPrepareGroundContact({ ...rollout, atArrivalClose: true })
  );
};

const askForPrice = async (mission: ActiveMission, offerToken: string): Promise<void> => {
  const store = useMissionStore.getState();
  const { flightStartAt } = store.landingDetection;
  const xpElapsedSec = store.readXpTime();
  store.markSettlementPrepRequested();
  window.v1API.diagMark('preparePlanned');
  const answer = await window.v1API.missionPrepareComplete({
    offerToken,
    aircraftLocalId: mission.selectedAircraftId ?? 0,
    copilotHiredId: mission.copilotHiredId ?? null,
    ...(flightStartAt !== null && { blockSec: Math.max(0, Math.round((Date.now() - flightStartAt) / 1000)) }),
    xpElapsedSec,
    timePolicy: COUNTED_AT_CLICK,
    landingGrade: currentLandingGrade(),
  });
  if (!answer.ok) return;
  const ready = { state: 'READY', settlement: answer.data.settlement, code: null } as const;
  store.applySettlementPrepStatus(offerToken, ready, hasCurrentArrivalCompletionEligibility());
};

/**
 * Has the server work out the pay. Called with every sample at the arrival, and every five seconds from a minute
 * after the landing on. `rollout` is the sample that shows the aircraft rolling out there.
 */
export const requestSettlementPrepare = (rollout?: ReceivedFlightData): void => {
  const { activeMission: mission, settlementPrep, setCanComplete, ...store } = useMissionStore.getState();
  const { isCompleting, checkRideFailed } = useFlightScreen.getState();
  const { crashDetected, touchdownValid } = store.landingDetection;
  if (!mission || isCompleting || crashDetected || checkRideFailed) return;
  if (store.startupRestorePending || store.aiProgressGate.blockedByInvalidResume) return;
  const hasArrived = touchdownValid && (isRollingOut(rollout) || hasCurrentArrivalCompletionEligibility());
  if ((!settlementPrep.requested && !hasArrived) || isUnstarted(mission)) return;

  const { token, isCheckRide, isCompetitive, crewSnapshot } = mission;
  if (isCheckRide) {
    setCanComplete(true);
  } else if (!isCompetitive && crewSnapshot?.state === 'SYNC_REQUIRED') {
    return;
  } else if (settlementPrep.ready && settlementPrep.settlement) {
    setCanComplete(hasCurrentArrivalCompletionEligibility());
  } else if (!settlementPrep.requested) {
    // Without an offer there is nothing that the server could price.
    if (!token) setCanComplete(true);
    // Whatever goes wrong now, the main process asks again and tells of the answer.
    else askForPrice(mission, token).catch((error) => console.warn('[settlement]', error));
  }
};

/** The server pays for the seconds that the save holds: they have to be there first. */
const saveFlightTime = async (clickedAt: number): Promise<boolean> => {
  const { freezeXpTime, saveProgressSnapshot } = useMissionStore.getState();
  freezeXpTime(clickedAt);
  const saved = await Promise.resolve(saveProgressSnapshot()).catch(() => false);
  return saved !== false;
};

/** Gives the code of the refusal, or null. */
const report = async (mission: ActiveMission, clickedAt: number): Promise<string | null> => {
  if (mission.isCheckRide) return passCheckRide(mission);
  const isCountedNow = useMissionStore.getState().settlementPrep.settlement?.time_policy === COUNTED_AT_CLICK;
  if (isCountedNow && !(await saveFlightTime(clickedAt))) return 'COMPLETION_TIME_SAVE_FAILED';
  return completeFlight(mission);
};

/** The player reports the flight. One report at a time. */
export const handleRealComplete = async (): Promise<void> => {
  const { activeMission: mission, canComplete, landingDetection, setCanComplete } = useMissionStore.getState();
  const { checkRideFailed, isAircraftMismatch } = useFlightScreen.getState();
  if (!mission || !canComplete || landingDetection.crashDetected || isUnstarted(mission)) return;
  const mayReport = mission.isCheckRide ? !checkRideFailed && !isAircraftMismatch : hasCurrentArrivalCompletionEligibility();
  if (!mayReport) return;
  const clickedAt = performance.now();
  useFlightScreen.setState({ isCompleting: true, landedAt: null });
  setCanComplete(false);
  try {
    const refusal = await report(mission, clickedAt);
    if (!refusal) return;
    useFlightScreen.setState({ settleError: refusal });
    setCanComplete(true);
  } catch (error) {
    console.error('[flight] completion:', error);
    window.v1API.diagMark(`doCompleteError:${error instanceof Error ? error.message : error}`);
    // It is over, but there is nothing to show of it.
    if (useCompletion.getState().result === 'COMING') useMissionStore.getState().closeMission();
    else setCanComplete(true);
  } finally {
    useFlightScreen.setState({ isCompleting: false });
  }
};
