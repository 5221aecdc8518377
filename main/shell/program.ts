/** The main process from start to end: the steps of its start and of its end in their order. */
import type { Desktop } from '../../desktop/desktop.ts';
import type { ShellUpdater } from '../../desktop/updater.ts';
import { type Clock, systemClock } from '../clock.ts';
import { startDeliveryChecks } from '../save/deliveries.ts';
import { syncStaffSkills } from '../save/staffSkills.ts';
import { startRetryingPendingOperations } from '../server/retryPendingOperations.ts';
import { normalizeEngineLocaleEnvironment } from './engineLocale.ts';
import { focusExistingWindow } from './mainWindow.ts';
import { createServices } from './services.ts';
import { createShutdownCoordinator, type ShutdownCoordinator } from './shutdownCoordinator.ts';
import { describeStartFailure, showSaveFailure } from './startFailure.ts';
import { later, type RunStep, runEachStep, runSteps, type Step } from './steps.ts';
import { startTileCacheSweeps } from './tiles/sweep.ts';
import { applyUserDataOverride } from './userDataOverride.ts';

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

  const services = createServices({
    ...{ desktop, env, clock, locale },
    quit: () => void quit(),
    getShutdownCoordinator: () => shutdownCoordinator,
  });
  const { authority, cloud, diagnostics, gameServer, mainWindow, missionCheckpoint, pushToWindow, reference, saves } = services;
  const { simulatorLink } = services;
  bringToFront = () => void focusExistingWindow(mainWindow.current);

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
        stopRetrying = startRetryingPendingOperations(services.retryPendingOperations, clock);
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
    { name: 'sweep the tile cache', run: () => startTileCacheSweeps(services.tileCache) },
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
