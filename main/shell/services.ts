/** Creates the services of the main process, and connects them with each other. `runProgram.ts` starts them. */
import { readFileSync } from 'node:fs';
import path from 'node:path';
import type { PageCallHandlers } from '../../bridge/pageApis.ts';
import type { Desktop, WindowContents } from '../../desktop/desktop.ts';
import type { ShellUpdater } from '../../desktop/programUpdaterTypes.ts';
import { createReferenceQueries } from '../../reference/referenceQueries.ts';
import { createRequestContext } from '../accountAndSaveOfRequest.ts';
import { type Clock, createClockWithServerTime } from '../clock.ts';
import { createCompanyUploadHandlers } from '../company/companyUpload.ts';
import { createSaveReset } from '../company/resetSave.ts';
import { createRewardMailReceiver } from '../company/rewardMails.ts';
import { createDiagnosticHandlers } from '../diagnostics/diagnosticExport.ts';
import { createDiagnostics } from '../diagnostics/diagnostics.ts';
import { createPlaytestBotNotesHandlers } from '../diagnostics/notesWrittenByPlaytestBot.ts';
import { createFleetHandlers } from '../fleet/handlers.ts';
import { createCrashRecorder } from '../flight/aircraftCrash.ts';
import { createMissionHandlers } from '../flight/handlers.ts';
import { createMissionSaveRequestsToPage } from '../flight/missionSaveRequestsToPage.ts';
import { type BindHandlerToAccount, createPushToWindow, registerHandlers } from '../handlers.ts';
import { joinIntoOneObject } from '../joinIntoOneObject.ts';
import { recordLateDealAnswer } from '../market/aircraftDealAuditLog.ts';
import { createMarketHandlers } from '../market/handlers.ts';
import { createAuthorityState } from '../mirror/authorityStateMachine.ts';
import { createMirror } from '../mirror/mirror.ts';
import { isStoredCrewUnconfirmed } from '../mirror/playerMissionCrew.ts';
import { createDatabaseFileFinder } from '../reference/databaseFileFinder.ts';
import { createReferenceHandlers } from '../reference/handlers.ts';
import { createAccountSaveOwnership, createLastReconciledAccountTracker } from '../save/accountSaveOwnership.ts';
import { createMissionCrewCoordinator } from '../save/crewChangeQueue.ts';
import { createMailbox } from '../save/mailbox/mailbox.ts';
import { createUsedMarket } from '../save/market/usedMarket.ts';
import { cipherSettings, createSaveCipher } from '../save/saveCipher.ts';
import { createSaveDatabaseAccess } from '../save/saveDatabaseAccess.ts';
import { readSaveSummary } from '../save/saveSummary.ts';
import { createCloudBackupServices } from '../serverLink/cloud/cloudBackupServices.ts';
import { createServerEventReceiver, type ServerEventReceiver } from '../serverLink/events/serverEventReceiver.ts';
import { createGameServerClient } from '../serverLink/gameServerClient.ts';
import { createPageNotifications } from '../serverLink/pageNotifications.ts';
import { createOperationRetrier, createRetrySchedule } from '../serverLink/retryPendingOperations.ts';
import { createAuthStorage, SIGN_IN_FILE } from '../serverLink/signIn/authStorage.ts';
import { createSignIn } from '../serverLink/signIn/signIn.ts';
import { createServerShutdownListener } from '../serverShutdown/serverShutdownListener.ts';
import { createFlightSettlement } from '../serverShutdown/settleFlight.ts';
import type { SharedServices } from '../services/sharedServices.ts';
import { createAircraftRecognition } from '../simulator/recognition/aircraftRecognition.ts';
import { createSimulatorLink } from '../simulator/simulatorLink.ts';
import { connectSyncParts } from '../sync/connectSyncParts.ts';
import { createHandlersUsingMirror } from '../sync/handlersUsingMirror.ts';
import { createCoreUpdater, type GameUpdater } from '../updater/gameUpdater.ts';
import { createWorkerUpdateChannel } from '../updater/updateFeedFromGameServer.ts';
import { createExternalLinkHandlers } from './externalLinks.ts';
import type { MainWindow } from './mainWindow.ts';
import { createServerHandlers } from './pageCallsToGameServer.ts';
import type { ShutdownCoordinator } from './programShutdown.ts';
import { createDesktopShareHandlers } from './publishOrSaveEmployeePicture.ts';
import { createSaveAccessHandlers } from './saveAccessHandlers.ts';
import { createUrlSchemes } from './urlSchemes.ts';
import { findWebServiceAddresses } from './webServiceAddresses.ts';

interface ServiceSurroundings {
  readonly desktop: Desktop;
  readonly env: Record<string, string | undefined>;
  readonly clock: Clock;
  readonly mainWindow: MainWindow;
  /** Uploads and seals the save, and then ends the program. */
  readonly quit: () => void;
  /** Ends the program and installs the update. */
  readonly quitAndInstall: ShellUpdater['quitAndInstall'];
  /** Must not be called while the services are being created: the coordinator needs them, and is created after them. */
  readonly getShutdownCoordinator: () => ShutdownCoordinator;
}

export const createServices = (surroundings: ServiceSurroundings) => {
  const { desktop, mainWindow, env, quit, quitAndInstall, getShutdownCoordinator } = surroundings;
  const clock = createClockWithServerTime(surroundings.clock);
  const { application, userData } = desktop.folders;
  const bundles = path.join(application, 'dist');
  const outside = findWebServiceAddresses(desktop.packaged, env);
  const tileCache = path.join(userData, outside.tileCacheName);
  const links = createExternalLinkHandlers(desktop, outside.route);
  const databaseFiles = createDatabaseFileFinder(desktop);
  const reference = createReferenceQueries(databaseFiles);
  const saves = createSaveDatabaseAccess({
    userData,
    cipher: createSaveCipher(cipherSettings),
    getMasterDbPath: databaseFiles.getMasterDbPath,
    getMasterEmployeesDb: reference.getMasterEmployeesDb,
    refuseWhenSealed: () => getShutdownCoordinator().refuseWhenSealed(),
  });

  const pushToWindow = createPushToWindow(() => mainWindow.current);
  const missionCheckpoint = createMissionSaveRequestsToPage({
    hasPage: () => mainWindow.current !== null,
    ask: (requestId) => pushToWindow('app:mission-checkpoint-request', requestId),
    clock,
  });

  const authStorage = createAuthStorage(path.join(userData, SIGN_IN_FILE), desktop.secrets, saves.cipher);
  const ownership = createAccountSaveOwnership(userData, authStorage.load);
  const requestContext = createRequestContext(ownership.currentAccountScope);
  const { currentAccountScope } = ownership;
  const diagnostics = createDiagnostics({
    userData,
    application,
    packaged: desktop.packaged,
    currentAccountScope,
    clock,
    openGameState: () => saves.connections['game_state.db'],
    getGameStateDb: saves.getGameStateDb,
  });
  const signIn = createSignIn({
    desktop,
    authStorage,
    ownership,
    requestContext,
    clock,
    signInAddresses: outside.signIn,
    logoPath: path.join(bundles, 'pictures', 'images', 'bgimage', 'main', 'name.png'),
    devSecret: desktop.packaged ? undefined : env.WL_DEV_SAVE_SECRET,
    recheckUpdate: () => coreUpdater.recheckAfterLogin(),
    disconnectEvents: () => liveEvents.disconnectEvents(),
  });
  const authorityState = createAuthorityState({
    ...signIn,
    pushToWindow,
    diagnostics,
    connectEvents: () => liveEvents.connectEvents(),
    disconnectEvents: () => liveEvents.disconnectEvents(),
  });
  const missionCrewCoordinator = createMissionCrewCoordinator();
  const mailbox = createMailbox({ save: saves, reference, pushToWindow });
  const shared = {
    save: saves,
    reference,
    mailbox,
    requestContext,
    diagnostics,
    pushToWindow,
    clock,
  } satisfies SharedServices;
  const mirror = createMirror({
    ...shared,
    pendingRequests: () => gameServer.requestJournal.pending(),
  });
  const serverShutdown = createServerShutdownListener({
    ...shared,
    quit,
    settle: (notice, afterDeadline) => flightSettlement.settleForServerMaintenance(notice, afterDeadline),
  });
  const aircraftRecognition = createAircraftRecognition({ reference, diagnostics, userData, env, pushToWindow, clock });
  const liveEvents: ServerEventReceiver = createServerEventReceiver({
    ...joinIntoOneObject(shared, aircraftRecognition, signIn, serverShutdown),
    workerBase: outside.workerBase,
    getClientVersion: () => desktop.version,
    receiveRewardMailPush: createRewardMailReceiver(joinIntoOneObject(shared, authorityState, mirror)),
  });
  const pendingRetries = createRetrySchedule(() => retryPendingOperations(), clock);
  const pageNotifications = createPageNotifications(pushToWindow);
  const page = { loads: 0, isInLine: false };
  const gameServer = createGameServerClient({
    ...joinIntoOneObject(shared, serverShutdown, pageNotifications, signIn, authorityState),
    onLateAnswer: (answer) => {
      recordLateDealAnswer(diagnostics, answer);
      pageNotifications.onLateAnswer(answer);
    },
    onServerAvailability: (availability) => {
      pageNotifications.onServerAvailability(availability);
      pendingRetries.onServerAvailability(availability);
    },
    currentPage: () => page.loads,
    applyMutation: mirror.commitTrustedMovementResponse,
    restoreMissionCrew: mirror.restoreMissionCrew,
    userData,
    ownership,
    missionCrewCoordinator,
    packaged: desktop.packaged,
    workerBase: outside.workerBase,
    notifyClientBelowMinimum: () => coreUpdater.notifyUnsupportedClient(),
    getClientVersion: () => desktop.version,
  });
  const lastReconciledAccountTracker = createLastReconciledAccountTracker(saves, requestContext);
  const cloud = createCloudBackupServices({
    ...joinIntoOneObject(shared, databaseFiles, authorityState, signIn, lastReconciledAccountTracker),
    ownership,
    packaged: desktop.packaged,
    workerBase: outside.workerBase,
  });
  const coreUpdater: GameUpdater = createCoreUpdater({
    channel: createWorkerUpdateChannel({ baseUrl: outside.workerBase, getAuth: cloud.getCloudAuth, clock }),
    currentVersion: desktop.version,
    arch: process.arch,
    isPackaged: desktop.packaged,
    clock,
    platform: process.platform === 'win32' ? 'win' : process.platform,
    updater: { ...desktop.updater, quitAndInstall },
    prepareForUpdateShutdown: () => getShutdownCoordinator().request('update'),
    onStateChange: (state) => pushToWindow('update:state', state),
  });
  const serverHandlers = createServerHandlers(joinIntoOneObject(shared, signIn, gameServer, mirror, cloud));
  const missions = createMissionHandlers({
    ...joinIntoOneObject(shared, aircraftRecognition, serverShutdown, authorityState, mirror, gameServer, ownership),
    desktop,
    missionCrewCoordinator,
  });
  const usedMarket = createUsedMarket({ save: saves, reference, clock });
  const market = createMarketHandlers({
    ...joinIntoOneObject(shared, gameServer, mirror, authorityState),
    usedMarket,
  });
  const fleet = createFleetHandlers(joinIntoOneObject(shared, gameServer, mirror));
  const saveReset = createSaveReset({ ...joinIntoOneObject(shared, gameServer, databaseFiles), ownership });
  const sync = connectSyncParts({
    ...joinIntoOneObject(
      shared,
      databaseFiles,
      signIn,
      gameServer,
      mirror,
      authorityState,
      lastReconciledAccountTracker,
      cloud,
      saveReset,
    ),
    ownership,
    missionCrewCoordinator,
    isShuttingDown: () => getShutdownCoordinator().phase !== 'idle',
    retryPendingOperations: () => {
      page.isInLine = true;
      return retryPendingOperations();
    },
  });
  const mirrorHandlers = createHandlersUsingMirror({
    ...joinIntoOneObject(shared, authorityState, gameServer, mirror, ownership),
    missionCrewCoordinator,
    onRewardEvents: (display) => authorityState.pushAuthority({ type: 'REWARD_EVENTS_RECEIVED', display }),
  });
  const flightSettlement = createFlightSettlement({
    ...joinIntoOneObject(shared, gameServer),
    serverShutdown,
    ownership,
    missionCrewCoordinator,
    missionCheckpoint,
  });
  const retryPendingOperations = createOperationRetrier({
    ...joinIntoOneObject(shared, gameServer, authorityState),
    getGameStateDb: saves.getGameStateDb,
    notifyEmailAdded: mailbox.notifyEmailAdded,
    mendSave: async () => gameServer.hasProjectionFailure() && sync.takeOverState(),
    retryJournal: async () => {
      // A page that is still loading would miss the late answers.
      if (page.isInLine) await gameServer.collectLateAnswers();
      await sync.retryCrewRequests();
      await fleet.retryFerries();
      gameServer.remindOfNextSteps();
      // The player can't depart until it is confirmed which pilots are in the mission's crew. Reading the staff from the server
      // again confirms that.
      if (isStoredCrewUnconfirmed(saves.getGameStateDb())) await mirrorHandlers['v1:employee-mirror-sync']();
    },
    retrySenders: joinIntoOneObject(
      serverHandlers.retrySenders,
      missions.retrySenders,
      market.retrySenders,
      fleet.retrySenders,
      flightSettlement.retrySenders,
    ),
  });
  const simulatorLink = createSimulatorLink({
    ...joinIntoOneObject(shared, liveEvents, createCrashRecorder(shared)),
    desktop,
  });

  const handlers: PageCallHandlers = {
    'app:reload': () => mainWindow.current?.reload(),
    // Every page makes this call first, so it shows that a new page is loading.
    'app:get-version-sync': () => {
      page.loads += 1;
      page.isInLine = false;
      return desktop.version;
    },
    'app:quit': () => quit(),
    'app:mission-checkpoint-complete': missionCheckpoint.complete,
    'window:resize': (width, height) => mainWindow.resize({ width, height }),
    'save:get-summary': () => readSaveSummary(saves, reference),
    'update:get-state': coreUpdater.getState,
    'update:check': coreUpdater.check,
    'update:download': coreUpdater.download,
    'update:install': coreUpdater.install,
    ...joinIntoOneObject(
      links,
      createDesktopShareHandlers({ desktop, mainWindow: () => mainWindow.current, ...outside }),
      createReferenceHandlers(reference),
      saveReset.handlers,
      signIn.handlers,
      gameServer.handlers,
      serverHandlers.handlers,
      missions.handlers,
      cloud.handlers,
      sync.handlers,
      mirrorHandlers,
      mailbox.handlers,
      usedMarket.handlers,
      market.handlers,
      fleet.handlers,
      serverShutdown.handlers,
      liveEvents.handlers,
      createPlaytestBotNotesHandlers({ packaged: desktop.packaged, env, application }),
      createDiagnosticHandlers({ desktop, mainWindow: () => mainWindow.current, diagnostics, currentAccountScope, clock }),
      createSaveAccessHandlers({
        ...joinIntoOneObject(shared, serverShutdown, gameServer, ownership, lastReconciledAccountTracker, mirror),
        missionCrewCoordinator,
        japaneseName: mailbox.emailEmployeeJapaneseName,
      }),
      simulatorLink.handlers,
      aircraftRecognition.handlers,
      createCompanyUploadHandlers({
        ...joinIntoOneObject(shared, gameServer, mirror),
        importAircraft: market.handlers['v1:aircraft-import'],
        importEmployees: serverHandlers.handlers['v1:employee-import'],
      }),
    ),
  };
  const contextBound: BindHandlerToAccount =
    (handler) =>
    (...args) =>
      requestContext.run(() => handler(...args));
  const contents: WindowContents = {
    bridgeScript: readFileSync(path.join(bundles, 'main', 'bridge.js'), 'utf8'),
    schemes: createUrlSchemes({ ...outside, tileCache }),
    onCall: registerHandlers(handlers, { contextBound, clock }),
    onCloseRequested: () => {
      mainWindow.captureWindowState();
      quit();
    },
    onClosed: () => {
      simulatorLink.disconnect();
      // If the program is already shutting down, the code that has requested the shutdown also ends the program.
      if (getShutdownCoordinator().phase === 'idle') quit();
    },
    // A link that asks for a new window is opened in the player's usual browser. An address that isn't allowed is ignored.
    onNewWindowRefused: (url) => void links['shell:open-external'](url).catch(() => undefined),
  };

  return {
    sync,
    clock,
    cloud,
    diagnostics,
    gameServer,
    missionCheckpoint,
    pushToWindow,
    reference,
    pendingRetries,
    serverShutdown,
    liveEvents,
    ownership,
    saves,
    simulatorLink,
    startAircraftIndex: aircraftRecognition.startAircraftIndex,
    tileCache,
    contents,
  };
};
