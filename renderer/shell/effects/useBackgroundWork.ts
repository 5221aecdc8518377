/** Starts and ends the work that goes on behind every screen, such as updating the stores from the main process. */
import { type EffectCallback, useEffect } from 'react';
import { combineCleanups } from '../../combineCleanups.ts';
import { recordCurrentNetWorthSnapshot, submitCurrentLeaderboardSnapshot } from '../../company/netWorthSnapshots.ts';
import { receiveContractEvents } from '../../contracts/receiveContractEvents.ts';
import { completeMaintenanceWhenDue } from '../../hangar/maintenanceCompletion.ts';
import { keepUnreadCountFresh, refreshUnreadCount } from '../../mail/unreadMail.ts';
import { exchangeLiveFlights } from '../../map/live/liveFlightExchange.ts';
import { followLeaseReturns } from '../../notices/leaseReturns.ts';
import { followOverdueLeases } from '../../notices/overdueLeases.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { hasSavedCompany, saveUser } from '../../state/readAndWriteSave.ts';
import { startsInNewGame } from '../../state/screenAfterPageReload.ts';
import { useAuthorityStore, useServerAvailabilityStore } from '../../state/serverAndSimulatorStatus.ts';
import { ensureCheckRideEmailNotices } from '../../state/unlockedCheckRideMails.ts';
import { useGameEntryStatus } from '../../state/useGameEntryStatus.ts';
import { getLang } from '../../texts/language.ts';
import { advanceTutorialWhenTaskDone } from '../../tutorial/tutorialTalk.ts';
import { useSignInStatus } from '../signIn/useSignInStatus.ts';
import { announceApproachingAircraft, askServerToConfirmArrivals } from './aircraftArrivals.ts';
import { completeAircraftFromOldSaves } from './completeAircraftFromOldSaves.ts';
import { importOldSaveFerryFlights } from './importOldSaveFerryFlights.ts';
import { followLateAnswers } from './lateAnswers.ts';
import { logSessionSummary } from './logCompanyStateAtStart.ts';
import { followMissions } from './missionUpdatesFromMainProcess.ts';
import { correctTravellingAircraftStates, markAircraftFlyingOrIdle } from './oldSaveAircraftStateCorrections.ts';
import { registerCompanyOnServer } from './registerCompanyOnServer.ts';
import { requestWeeklySettlementWhenDue } from './requestWeeklySettlementWhenDue.ts';
import { leaveGameAtShutdown } from './serverShutdown.ts';
import { followMainProcess, followMovements } from './storeUpdatesFromMainProcess.ts';

/** Runs the effect `start` as long as `holds` is true, and starts it again when the account changes. */
const useWhile = (holds: boolean, start: EffectCallback, account?: string): void => {
  // biome-ignore lint/correctness/useExhaustiveDependencies: the work must start again when the account changes
  useEffect(() => (holds ? start() : undefined), [holds, start, account]);
};

const followUpdates: EffectCallback = () => {
  const ends = [
    followMainProcess,
    leaveGameAtShutdown,
    followMissions,
    followLeaseReturns,
    followOverdueLeases,
    followLateAnswers,
    receiveContractEvents,
    exchangeLiveFlights,
    askServerToConfirmArrivals,
    keepUnreadCountFresh,
  ].map((follow) => follow());
  return combineCleanups(ends);
};

const enterGame: EffectCallback = () => {
  void refreshUnreadCount();
  completeAircraftFromOldSaves().catch((error) => console.error('[older fleet]', error));
};

/**
 * Stores the page's language in the save. To be called only after the company is loaded, because a company that comes from the
 * server has no save until then.
 */
const storeLanguage: EffectCallback = () => void saveUser({ language: getLang() });

const noteWorth = async (): Promise<void> => {
  if (!(await hasSavedCompany())) return;
  void submitCurrentLeaderboardSnapshot();
  void recordCurrentNetWorthSnapshot();
};
const continueGame: EffectCallback = () => void noteWorth();

const registerCompany: EffectCallback = () => {
  registerCompanyOnServer().catch((error) => console.error('[unknown company]', error));
};

const openLog: EffectCallback = () => void logSessionSummary();

const mailCheckRides: EffectCallback = () => {
  ensureCheckRideEmailNotices().catch((error) => console.error('[CheckRideEmail]', error));
};

/** Runs all work that goes on behind the screens. To be used only once, by `App`. Otherwise this work would be done twice. */
export const useBackgroundWork = (): void => {
  const { isStarted, isCompanyLoaded } = useGameEntryStatus();
  const isSignedIn = useSignInStatus(({ state }) => state === 'ready');
  const account = useSignInStatus(({ identity }) => identity?.google_sub);
  const isServerReady = useAuthorityStore(({ status }) => status.phase === 'READY');
  const isUnknown = useAuthorityStore(({ status }) => status.errorCode === 'AUTHORITATIVE_STATE_MISSING');
  const isReachable = useServerAvailabilityStore(({ availability }) => availability.status !== 'offline');
  const areCrewsKnown = usePlayerStore(({ aiActiveMissionsLoaded }) => aiActiveMissionsLoaded);

  useWhile(true, followUpdates);
  useWhile(isStarted, enterGame);
  useWhile(isStarted && isCompanyLoaded, storeLanguage);
  useWhile(isSignedIn && isUnknown && isReachable, registerCompany, account);
  useWhile(isStarted && !startsInNewGame && isCompanyLoaded, continueGame);
  useWhile(isStarted, correctTravellingAircraftStates);
  useWhile(isStarted, announceApproachingAircraft);
  useWhile(isStarted && isSignedIn, followMovements, account);
  useWhile(isStarted && areCrewsKnown, markAircraftFlyingOrIdle);
  useWhile(isStarted && areCrewsKnown && isCompanyLoaded, importOldSaveFerryFlights);
  useWhile(isStarted && isCompanyLoaded, advanceTutorialWhenTaskDone);
  useWhile(isStarted && areCrewsKnown && isCompanyLoaded, openLog);
  const isInSync = isStarted && isCompanyLoaded && isServerReady;
  useWhile(isInSync, mailCheckRides);
  useWhile(isInSync, completeMaintenanceWhenDue);
  useWhile(isInSync, requestWeeklySettlementWhenDue, account);
};
