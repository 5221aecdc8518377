/** Starts and ends the work that goes on behind every screen, such as following the main process's news. */
import { type EffectCallback, useEffect } from 'react';
import { combineCleanups } from '../../combineCleanups.ts';
import { recordCurrentNetWorthSnapshot, submitCurrentLeaderboardSnapshot } from '../../company/netWorthSnapshots.ts';
import { receiveContractEvents } from '../../contracts/receiveContractEvents.ts';
import { completeMaintenanceWhenDue } from '../../hangar/maintenanceCompletion.ts';
import { keepUnreadCountFresh, refreshUnreadCount } from '../../mail/unreadMail.ts';
import { exchangeLiveFlights } from '../../map/live/liveFlightExchange.ts';
import { followLeaseReturns } from '../../notices/leaseReturns.ts';
import { followOverdueLeases } from '../../notices/overdueLeases.ts';
import { ensureCheckRideEmailNotices } from '../../state/checkRideMails.ts';
import { isNewGame } from '../../state/gameEntryFlags.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { hasSavedCompany, saveUser } from '../../state/readAndWriteSave.ts';
import { useAuthorityStore, useServerAvailabilityStore } from '../../state/serverAndSimulatorStatus.ts';
import { useGameStartStatus } from '../../state/useGameStartStatus.ts';
import { getLang } from '../../texts/language.ts';
import { followTutorial } from '../../tutorial/tutorialTalk.ts';
import { useAccountGate } from '../signIn/useAccountGate.ts';
import { correctAircraftStates, keepTransitsCorrected } from './aircraftStateCorrections.ts';
import { announceArrivals, confirmCompletedArrivals } from './arrivals.ts';
import { completeAircraftFromOldSaves } from './completeAircraftFromOldSaves.ts';
import { logSessionSummary } from './firstEventLogLines.ts';
import { importOldSaveFerryFlights } from './importOldSaveFerryFlights.ts';
import { followLateAnswers } from './lateAnswers.ts';
import { followMainProcess, followMovements } from './mainProcessUpdates.ts';
import { followMissions } from './missionUpdates.ts';
import { registerCompanyOnServer } from './registerCompanyOnServer.ts';
import { leaveGameAtShutdown } from './serverShutdown.ts';
import { followWeeklySettlement } from './weeklySettlement.ts';

/** Runs the effect `start` as long as `holds` is true, and starts it again when the account changes. */
const useWhile = (holds: boolean, start: EffectCallback, account?: string): void => {
  // biome-ignore lint/correctness/useExhaustiveDependencies: the work must start again when the account changes
  useEffect(() => (holds ? start() : undefined), [holds, start, account]);
};

const followNews: EffectCallback = () => {
  const ends = [
    followMainProcess,
    leaveGameAtShutdown,
    followMissions,
    followLeaseReturns,
    followOverdueLeases,
    followLateAnswers,
    receiveContractEvents,
    exchangeLiveFlights,
    confirmCompletedArrivals,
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
  const { isStarted, isCompanyLoaded } = useGameStartStatus();
  const isSignedIn = useAccountGate(({ state }) => state === 'ready');
  const account = useAccountGate(({ identity }) => identity?.google_sub);
  const isServerReady = useAuthorityStore(({ status }) => status.phase === 'READY');
  const isUnknown = useAuthorityStore(({ status }) => status.errorCode === 'AUTHORITATIVE_STATE_MISSING');
  const isReachable = useServerAvailabilityStore(({ availability }) => availability.status !== 'offline');
  const areCrewsKnown = usePlayerStore(({ aiActiveMissionsLoaded }) => aiActiveMissionsLoaded);

  useWhile(true, followNews);
  useWhile(isStarted, enterGame);
  useWhile(isStarted && isCompanyLoaded, storeLanguage);
  useWhile(isSignedIn && isUnknown && isReachable, registerCompany, account);
  useWhile(isStarted && !isNewGame && isCompanyLoaded, continueGame);
  useWhile(isStarted, keepTransitsCorrected);
  useWhile(isStarted, announceArrivals);
  useWhile(isStarted && isSignedIn, followMovements, account);
  useWhile(isStarted && areCrewsKnown, correctAircraftStates);
  useWhile(isStarted && areCrewsKnown && isCompanyLoaded, importOldSaveFerryFlights);
  useWhile(isStarted && isCompanyLoaded, followTutorial);
  useWhile(isStarted && areCrewsKnown && isCompanyLoaded, openLog);
  const isInLine = isStarted && isCompanyLoaded && isServerReady;
  useWhile(isInLine, mailCheckRides);
  useWhile(isInLine, completeMaintenanceWhenDue);
  useWhile(isInLine, followWeeklySettlement, account);
};
