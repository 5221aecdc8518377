/** The main process from start to end: its services, and the steps of its start and of its end in their order. */
import { readFileSync } from 'node:fs';
import path from 'node:path';
import type { Handlers } from '../../bridge/objects.ts';
import type { Desktop } from '../../desktop/desktop.ts';
import type { ShellUpdater } from '../../desktop/updater.ts';
import { createReference } from '../../reference/reference.ts';
import { createAuthority } from '../authority/authority.ts';
import { createAuthorityMirror } from '../authority/authorityMirror.ts';
import { createAuthorityState } from '../authority/authorityState.ts';
import { createAuthorityHandlers } from '../authority/handlers.ts';
import { type Clock, systemClock } from '../clock.ts';
import { createMissionCrewCoordinator } from '../flight/crewCoordinator.ts';
import { type ContextBound, createPushToWindow, registerHandlers } from '../handlers.ts';
import { laterServices } from '../laterServices.ts';
import { createNotBuiltHandlers } from '../notBuilt.ts';
import { createDatabaseFiles } from '../reference/databaseFiles.ts';
import { createReferenceHandlers } from '../reference/handlers.ts';
import { createSaveHandlers } from '../save/channels/saveHandlers.ts';
import { startDeliveryChecks } from '../save/deliveries.ts';
import { createMailbox } from '../save/mailbox/mailbox.ts';
import { createUsedMarket } from '../save/market/usedMarket.ts';
import { createAccountReconciliation, createSaveOwnership } from '../save/ownership.ts';
import { createSaveReset } from '../save/resetSave.ts';
import { createSaveCipher, saveCipherSettings } from '../save/saveCipher.ts';
import { createSaveStore } from '../save/saveStore.ts';
import { readSaveSummary } from '../save/saveSummary.ts';
import { syncStaffSkills } from '../save/staffSkills.ts';
import { createServerHandlers } from '../server/channels/serverHandlers.ts';
import { createCloud } from '../server/cloud/cloud.ts';
import { createGameServer } from '../server/gameServer.ts';
import { createRequestContext } from '../server/requestContext.ts';
import { createRetryPendingOperations, startRetryingPendingOperations } from '../server/retryPendingOperations.ts';
import { createServerNews } from '../server/serverNews.ts';
import { createAuthStorage } from '../server/signIn/authStorage.ts';
import { createSignIn } from '../server/signIn/signIn.ts';
import { createSimulatorLink } from '../simulator/simulatorLink.ts';
import { createDiagnostics } from './diagnostics/diagnostics.ts';
import { normalizeEngineLocaleEnvironment } from './engineLocale.ts';
import { createLinkHandlers } from './externalLinks.ts';
import { createMainWindow, focusExistingWindow } from './mainWindow.ts';
import { createMissionCheckpoint } from './missionCheckpoint.ts';
import { findOutsideAddresses } from './outsideAddresses.ts';
import { createShareHandlers } from './recruitmentShare.ts';
import { createSchemes } from './schemes.ts';
import { createShutdownCoordinator, type ShutdownCoordinator } from './shutdownCoordinator.ts';
import { describeStartFailure, showSaveFailure } from './startFailure.ts';
import { later, type RunStep, runEachStep, runSteps, type Step } from './steps.ts';
import { startTileCacheSweeps } from './tiles/sweep.ts';
import { applyUserDataOverride } from './userDataOverride.ts';
import { createWindowState } from './windowState.ts';

export interface Surroundings {
  /** Of the command line. */
  readonly args: readonly string[];
  /** Variables that should name a language, but don't, are corrected. */
  readonly env: Record<string, string | undefined>;
  readonly clock?: Clock;
  /** Tests watch, replace or fail single steps here. */
  readonly runStep?: RunStep;
}

export interface Program {
  readonly shutdownCoordinator: ShutdownCoordinator;
  /** What the updater awaits before it installs, and how it installs. */
  readonly prepareForUpdateShutdown: () => Promise<void>;
  readonly quitAndInstall: ShellUpdater['quitAndInstall'];
}

const QUIT_CLOUD_UPLOAD_TIMEOUT_MS = 5000;

/** Gives null when the program ends at once: it runs already, or it can't start. */
export const startProgram = async (desktop: Desktop, surroundings: Surroundings): Promise<Program | null> => {
  try {
    return await start(desktop, surroundings);
  } catch (error) {
    console.error(`[app] ${describeStartFailure(error)}`);
    desktop.exit(1);
    return null;
  }
};

/** Gives the language of the page engine, or null when the program runs already. */
const load = async (
  desktop: Desktop,
  { args, env }: Surroundings,
  runStep: RunStep,
  onSecondStart: () => void,
): Promise<string | null> => {
  let locale = desktop.locale;
  const loadSequence: readonly Step[] = [
    {
      name: 'take the single-instance lock',
      run: async () => {
        if (await desktop.takeSingleInstanceLock(onSecondStart)) return undefined;
        console.log('[app] 이미 실행 중인 인스턴스가 있어 종료합니다');
        desktop.exit(0);
        return 'stop';
      },
    },
    { name: 'apply the user-data folder override', run: () => applyUserDataOverride(desktop, args) },
    {
      name: 'choose the language of the page engine',
      run: () => {
        locale = normalizeEngineLocaleEnvironment(env, desktop.locale);
      },
    },
  ];
  return (await runSteps(loadSequence, runStep)) ? locale : null;
};

const start = async (desktop: Desktop, surroundings: Surroundings): Promise<Program | null> => {
  const { env, clock = systemClock, runStep = ({ run }) => run() } = surroundings;
  let bringToFront = (): void => undefined;
  const locale = await load(desktop, surroundings, runStep, () => bringToFront());
  if (locale === null) return null;

  const { application, userData } = desktop.folders;
  const bundles = path.join(application, 'dist');
  const outside = findOutsideAddresses(desktop.packaged, env);
  const tileCache = path.join(userData, outside.tileCacheName);
  const diagnostics = createDiagnostics(userData);
  const links = createLinkHandlers(desktop, outside.route);
  const databaseFiles = createDatabaseFiles(desktop);
  const reference = createReference(databaseFiles);
  const saves = createSaveStore({
    userData,
    cipher: createSaveCipher(saveCipherSettings),
    getMasterDbPath: databaseFiles.getMasterDbPath,
    getMasterEmployeesDb: reference.getMasterEmployeesDb,
    refuseWhenSealed: () => shutdownCoordinator.refuseWhenSealed(),
  });

  const mainWindow = createMainWindow({
    desktop,
    windowState: createWindowState(userData),
    options: {
      icon: path.join(application, 'resources', 'icon.ico'),
      locale,
      bridgeScript: readFileSync(path.join(bundles, 'main', 'bridge.js'), 'utf8'),
      schemes: createSchemes({ ...outside, bundles, tileCache, devPageUrl: desktop.packaged ? undefined : env.WL_DEV_PAGE_URL }),
      onCall: (call) => answerCall(call),
      onCloseRequested: () => {
        mainWindow.captureWindowState();
        quit();
      },
      onClosed: () => {
        simulatorLink.disconnect();
        // During a shutdown whoever asked for it ends the program: for an update that is the updater.
        if (shutdownCoordinator.phase === 'idle') quit();
      },
      // An address that may not be opened is dropped.
      onNewWindowRefused: (url) => void links['shell:open-external'](url).catch(() => undefined),
    },
  });
  bringToFront = () => void focusExistingWindow(mainWindow.current);
  const pushToWindow = createPushToWindow(() => mainWindow.current);
  const missionCheckpoint = createMissionCheckpoint({
    hasPage: () => mainWindow.current !== null,
    ask: (requestId) => pushToWindow('app:mission-checkpoint-request', requestId),
    clock,
  });

  const authStorage = createAuthStorage(path.join(userData, 'auth.dat'), desktop.secrets, saves.cipher);
  const ownership = createSaveOwnership(userData, authStorage.load);
  const requestContext = createRequestContext(ownership.currentAccountScope);
  const signIn = createSignIn({
    ...laterServices,
    ...{ desktop, authStorage, requestContext, clock },
    signInAddresses: outside.signIn,
    logoPath: path.join(bundles, 'renderer', 'images', 'bgimage', 'main', 'name.png'),
    devSecret: desktop.packaged ? undefined : env.WL_DEV_SAVE_SECRET,
  });
  const authorityState = createAuthorityState({ ...laterServices, ...signIn, pushToWindow, diagnostics });
  const missionCrewCoordinator = createMissionCrewCoordinator();
  const mailbox = createMailbox({ save: saves, reference, pushToWindow });
  const authorityMirror = createAuthorityMirror({
    ...{ save: saves, reference, mailbox, pushToWindow, requestContext, diagnostics, clock },
    pendingRequests: () => gameServer.requestJournal.pending(),
  });
  const gameServer = createGameServer({
    ...laterServices,
    ...createServerNews(pushToWindow),
    ...signIn,
    ...authorityState,
    applyMutation: authorityMirror.commitTrustedMovementResponse,
    restoreMissionCrew: authorityMirror.restoreMissionCrew,
    ...{ userData, save: saves, reference, mailbox, ownership, requestContext, missionCrewCoordinator, diagnostics, clock },
    packaged: desktop.packaged,
    workerBase: outside.workerBase,
    getClientVersion: () => desktop.version,
  });
  const accountReconciliation = createAccountReconciliation(saves, requestContext);
  const cloud = createCloud({
    ...{ ...authorityState, ...signIn, ...accountReconciliation, save: saves, ownership, requestContext, clock },
    ...{ packaged: desktop.packaged, workerBase: outside.workerBase },
  });
  const serverHandlers = createServerHandlers({ ...signIn, ...gameServer, ...authorityMirror, save: saves, pushToWindow });
  const saveReset = createSaveReset({ ...gameServer, ...databaseFiles, save: saves, ownership, clock });
  const authority = createAuthority({
    ...{ ...signIn, ...gameServer, ...authorityMirror, ...authorityState, ...accountReconciliation, ...cloud, ...saveReset },
    ...{ save: saves, reference, mailbox, ownership, requestContext, missionCrewCoordinator, diagnostics, pushToWindow, clock },
    isShuttingDown: () => shutdownCoordinator.phase !== 'idle',
    retryPendingOperations: () => retryPendingOperations(),
  });
  const retryPendingOperations = createRetryPendingOperations({
    ...{ ...gameServer, ...saves, ...mailbox, ...authorityState, ...authority },
    retrySenders: serverHandlers.retrySenders,
  });
  const simulatorLink = createSimulatorLink({ ...laterServices, desktop, save: saves, diagnostics, pushToWindow, clock });

  const handlers: Handlers = {
    'app:reload': () => mainWindow.current?.reload(),
    'app:get-version-sync': () => desktop.version,
    'app:quit': () => void quit(),
    'app:mission-checkpoint-complete': missionCheckpoint.complete,
    'window:resize': (width, height) => mainWindow.resize({ width, height }),
    ...links,
    ...createShareHandlers({ desktop, mainWindow: () => mainWindow.current, ...outside }),
    ...createReferenceHandlers(reference),
    'save:get-summary': () => readSaveSummary(saves, reference),
    ...saveReset.handlers,
    ...signIn.handlers,
    ...gameServer.handlers,
    ...serverHandlers.handlers,
    ...cloud.handlers,
    ...authority.handlers,
    ...createAuthorityHandlers({
      ...authorityState,
      ...gameServer,
      ...authorityMirror,
      ...ownership,
      ...{ save: saves, reference, requestContext, missionCrewCoordinator, diagnostics, clock },
      onRewardEvents: (display) => authorityState.pushAuthority({ type: 'REWARD_EVENTS_RECEIVED', display }),
    }),
    ...mailbox.handlers,
    ...createUsedMarket({ save: saves, reference, clock }).handlers,
    ...createSaveHandlers({
      ...laterServices,
      ...gameServer,
      ...ownership,
      ...accountReconciliation,
      ...{ save: saves, reference, requestContext, missionCrewCoordinator, diagnostics, clock },
      japaneseName: mailbox.emailEmployeeJapaneseName,
    }),
    ...simulatorLink.handlers,
    ...createNotBuiltHandlers(),
  };
  const contextBound: ContextBound =
    (handler) =>
    (...args) =>
      requestContext.run(() => handler(...args));
  const answerCall = registerHandlers(handlers, { contextBound, clock });

  // What could not be opened is neither uploaded nor sealed: it may be the only copy.
  let isSaveOpen = false;
  let stopPowerWatch = (): void => undefined;
  let stopDeliveryChecks = (): void => undefined;
  let stopRetrying = (): void => undefined;

  const uploadSequence: readonly Step[] = [
    { name: 'ask the page to save its mission', run: missionCheckpoint.requestRendererMissionCheckpoint },
    {
      name: 'upload the cloud save',
      run: async () => {
        if (!isSaveOpen || !cloud.getCloudAuth()) return;
        pushToWindow('cloudSave:quit-upload-start');
        await cloud.performCloudUpload();
      },
    },
  ];
  const stopSequence: readonly Step[] = [
    {
      name: 'forget the departure sample',
      run: () => {
        diagnostics.simulatorState.departureGroundSample = null;
      },
    },
    { name: 'stop watching power events', run: () => stopPowerWatch() },
    later('stop the server maintenance controller'),
    later('stop the server event connection'),
    {
      name: 'stop retrying durable operations',
      run: () => {
        stopRetrying();
        gameServer.dispose();
      },
    },
    { name: 'stop checking deliveries', run: () => stopDeliveryChecks() },
    { name: 'stop the checkpoints of autonomous missions', run: authority.stopCheckpoints },
    { name: 'stop the simulator backend', run: simulatorLink.stopBackend },
    { name: 'store the size of the window', run: mainWindow.captureWindowState },
    { name: 'destroy the window', run: mainWindow.destroy },
  ];
  const shutdownCoordinator = createShutdownCoordinator({
    uploadTimeoutMs: QUIT_CLOUD_UPLOAD_TIMEOUT_MS,
    logger: console,
    clock,
    steps: {
      uploadCloudSave: () => runSteps(uploadSequence, runStep),
      stopRuntime: () => runEachStep(stopSequence, runStep),
      saveAiSnapshots: async () => {
        if (isSaveOpen) await runStep({ name: 'send the progress of autonomous missions', run: authority.saveAiSnapshots });
      },
      finalizeSaves: () => {
        reference.close();
        if (isSaveOpen) runStep({ name: 'seal the save', run: saves.finalizeAllSaves });
      },
    },
  });

  const quit = async (): Promise<void> => {
    if (!shutdownCoordinator.isReady) {
      await shutdownCoordinator.request('normal');
      if (shutdownCoordinator.isUpdateInstallPending) return;
    }
    desktop.exit(0);
  };
  desktop.onQuitRequested(quit);

  const readySequence: readonly Step[] = [
    // First, since the browser takes longer to start than all the rest.
    { name: 'start the window', run: mainWindow.startWindow },
    {
      name: 'retry durable operations every 30 s',
      run: () => {
        stopRetrying = startRetryingPendingOperations(retryPendingOperations, clock);
      },
    },
    { name: 'start the development audit', run: diagnostics.wlAudit.start },
    { name: 'delete old diagnostics', run: diagnostics.localDiagnostics.cleanup },
    {
      name: 'watch power events',
      run: () => {
        stopPowerWatch = diagnostics.runtimeDiagnostics.attachPower(desktop);
      },
    },
    later('index the aircraft installed in the simulator'),
    { name: 'sweep the tile cache', run: () => startTileCacheSweeps(tileCache) },
  ];
  const saveSequence: readonly Step[] = [
    {
      name: 'move a save of the old layout',
      run: () => {
        if (saves.migrateLegacySlot1IfNeeded() === 'migrationFailed') {
          console.error('[migration] The old save stays where it is; the next start tries again');
        }
      },
    },
    { name: 'prepare the save folder', run: saves.ensureCanonicalSaveDir },
    { name: 'bring the skills of HR staff up to date', run: () => syncStaffSkills(saves, reference, 'HR') },
    { name: 'bring the skills of dispatchers up to date', run: () => syncStaffSkills(saves, reference, 'DISPATCHER') },
    { name: 'bring the skills of mechanics up to date', run: () => syncStaffSkills(saves, reference, 'MECHANIC') },
    {
      name: 'open the game state',
      run: () => {
        saves.getGameStateDb();
      },
    },
  ];
  const windowSequence: readonly Step[] = [
    { name: 'check the development audit', run: diagnostics.wlAudit.runAuditSelfCheck },
    { name: 'open the window', run: mainWindow.createWindow },
    { name: 'start the simulator backend', run: simulatorLink.startBackend },
    { name: 'connect the window to the simulator backend', run: simulatorLink.connect },
    {
      name: 'check deliveries every 30 s',
      run: () => {
        stopDeliveryChecks = startDeliveryChecks({ ...saves, pushToWindow, clock });
      },
    },
    {
      name: 'take up autonomous missions again',
      run: () => {
        authority.rebaseAiSessionsOnce().catch((error) => console.error('[ai:rebase]', error));
      },
    },
  ];
  // Asked to end while it starts, the program opens nothing more.
  const runWhileUp: RunStep = (step) => (shutdownCoordinator.phase === 'idle' ? runStep(step) : 'stop');

  try {
    await runSteps(readySequence, runWhileUp);
    isSaveOpen = await runSteps(saveSequence, runWhileUp).catch(async (error) => {
      mainWindow.destroy();
      await showSaveFailure(desktop, error);
      throw error;
    });
    await runSteps(windowSequence, runWhileUp);
  } catch (error) {
    await shutdownCoordinator.request('normal');
    throw error;
  }

  return {
    shutdownCoordinator,
    prepareForUpdateShutdown: () => shutdownCoordinator.request('update'),
    quitAndInstall: (silent, runAfterwards) => {
      try {
        desktop.updater.quitAndInstall(silent, runAfterwards);
      } catch (error) {
        // No window is left, and nobody else would end the program.
        desktop.exit(1);
        throw error;
      }
    },
  };
};
