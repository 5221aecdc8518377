/** Runs the main process once its window is opening. All further steps until the program's end are listed here in order. */
import path from 'node:path';
import type { Desktop } from '../../desktop/desktop.ts';
import type { ShellUpdater } from '../../desktop/programUpdaterTypes.ts';
import { type Clock, systemClock } from '../clock.ts';
import { diagnosticErrorContext } from '../diagnostics/failedServerCalls.ts';
import { setForeignDatabaseAside } from '../save/keepSaveOfAnotherPlayer.ts';
import { ensureFileIsWritable } from '../save/makeFilesAccessible.ts';
import { rolesToSyncWithCatalogue, syncStaffSkillsWithCatalogue } from '../save/staffSkillsFromCatalogue.ts';
import { watchForAircraftArrivals } from '../save/watchForAircraftArrivals.ts';
import { journalAndQueueFileNames } from '../serverLink/requestJournalAndQueue.ts';
import { SIGN_IN_FILE } from '../serverLink/signIn/authStorage.ts';
import type { MainWindow } from './mainWindow.ts';
import { createShutdownCoordinator, type ShutdownCoordinator } from './programShutdown.ts';
import { runSteps, runStepsDespiteErrors, type Step, type StepRunner } from './runStartAndEndSteps.ts';
import { createServices } from './services.ts';
import { startTileCacheSweeps } from './tiles/deleteExpiredTiles.ts';

export interface ProgramEnvironment {
  /** The environment variables. If `LANG` or a similar variable names no language, the program corrects it in this object. */
  readonly env: Record<string, string | undefined>;
  readonly clock?: Clock;
}

export interface ProgramControls {
  /** Writes the error into the diagnostic log, of which the player can send a copy. Never fails. */
  readonly recordError: (error: unknown) => void;
  readonly shutdownCoordinator: ShutdownCoordinator;
  /** Uploads and seals the save, and closes the window. The updater waits for this before it installs. */
  readonly prepareForUpdateShutdown: () => Promise<void>;
  readonly quitAndInstall: ShellUpdater['quitAndInstall'];
}

const QUIT_CLOUD_UPLOAD_TIMEOUT_MS = 5000;
/**
 * The same error is recorded at most once an hour. The diagnostic log begins a new file each hour, so every file can still show
 * the error.
 */
const ERROR_PAUSE_MS = 3_600_000;

export const runProgram = async (
  desktop: Desktop,
  mainWindow: MainWindow,
  { env, clock = systemClock }: ProgramEnvironment,
  runStep: StepRunner,
): Promise<ProgramControls> => {
  const quitAndInstall: ProgramControls['quitAndInstall'] = (silent, runAfterwards) => {
    try {
      desktop.updater.quitAndInstall(silent, runAfterwards);
    } catch (error) {
      // The window is closed already. If the installer can't be started, nothing else ends the program.
      desktop.exit(1);
      throw error;
    }
  };
  const { local, connections, company, contents } = createServices({
    desktop,
    mainWindow,
    env,
    clock,
    quitAndInstall,
    quit: () => void quit(),
    getShutdownCoordinator: () => shutdownCoordinator,
  });
  const { diagnostics, pushToWindow, reference, save } = local.shared;
  const { gameServer, cloud, simulatorLink, retrySchedule } = connections;
  const { crewMissions } = company;

  // A save that couldn't be opened is neither uploaded nor sealed. Its files stay as they are, because they might be the only
  // copy.
  let isSaveOpen = false;
  let stopPowerWatch = (): void => undefined;
  let stopDeliveryChecks = (): void => undefined;

  const uploadSequence: readonly Step[] = [
    { name: 'ask the page to save its mission', run: local.missionCheckpoint.requestRendererMissionCheckpoint },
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
    { name: 'stop following the announced shutdown of the game server', run: connections.serverShutdown.controller.dispose },
    { name: 'stop the server event connection', run: connections.liveEvents.disconnectEvents },
    {
      name: 'stop retrying durable operations',
      run: () => {
        retrySchedule.stop();
        gameServer.dispose();
      },
    },
    { name: 'stop checking deliveries', run: () => stopDeliveryChecks() },
    { name: 'stop the checkpoints of autonomous missions', run: crewMissions.stopCheckpoints },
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
      stopRuntime: () => runStepsDespiteErrors(stopSequence, runStep),
      saveAiSnapshots: async () => {
        if (isSaveOpen) await runStep({ name: 'send the progress of autonomous missions', run: crewMissions.saveAiSnapshots });
      },
      finalizeSaves: () => {
        reference.close();
        if (isSaveOpen) runStep({ name: 'seal the save', run: save.finalizeAllSaves });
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
    {
      name: 'retry durable operations every 30 s',
      run: () => retrySchedule.start(company.retryPendingOperations),
    },
    { name: 'start the development audit', run: diagnostics.wlAudit.start },
    { name: 'delete old diagnostics', run: diagnostics.localDiagnostics.cleanup },
    {
      name: 'watch power events',
      run: () => {
        stopPowerWatch = diagnostics.runtimeDiagnostics.attachPower(desktop);
      },
    },
    { name: 'index the aircraft installed in the simulator', run: local.aircraftRecognition.startAircraftIndex },
    { name: 'sweep the tile cache', run: () => startTileCacheSweeps(local.tileCache) },
  ];
  const saveSequence: readonly Step[] = [
    {
      name: 'make sure that sign-in and requests can be kept',
      run: () => {
        for (const name of [SIGN_IN_FILE, ...Object.values(journalAndQueueFileNames)])
          ensureFileIsWritable(path.join(desktop.folders.userData, name));
        // From now on, the program knows who is signed in, even while another program blocks the file.
        local.authStorage.load();
      },
    },
    { name: 'read whose save it is', run: () => void local.ownership.loadAccountOwner() },
    {
      name: 'move a save of the old layout',
      run: () => {
        if (save.migrateLegacySlot1IfNeeded() === 'migrationFailed') {
          console.error('[migration] The old save stays where it is; the next start tries again');
        }
      },
    },
    { name: 'prepare the save folder', run: save.ensureCanonicalSaveDir },
    ...rolesToSyncWithCatalogue.map((role) => ({
      name: `bring the skills of the role ${role} up to date`,
      run: () => syncStaffSkillsWithCatalogue(save, reference, role),
    })),
    {
      name: 'open the game state',
      run: () => {
        for (const name of local.ownership.believeSave(save)) setForeignDatabaseAside(save, name, Date.now());
        save.getGameStateDb();
      },
    },
  ];
  const windowSequence: readonly Step[] = [
    { name: 'check the development audit', run: diagnostics.wlAudit.runAuditSelfCheck },
    { name: 'open the window', run: () => mainWindow.createWindow(contents) },
    { name: 'start the simulator backend', run: simulatorLink.startBackend },
    { name: 'connect the window to the simulator backend', run: simulatorLink.connect },
    {
      name: 'check deliveries every 30 s',
      run: () => {
        stopDeliveryChecks = watchForAircraftArrivals({ ...save, pushToWindow, clock: local.shared.clock });
      },
    },
    {
      name: 'take up autonomous missions again',
      run: () => {
        crewMissions.rebaseAiSessionsOnce().catch((error) => console.error('[ai:rebase]', error));
      },
    },
  ];
  // If the program is asked to end while it is still starting, the remaining steps of the start are left out.
  const runWhileUp: StepRunner = (step) => (shutdownCoordinator.phase === 'idle' ? runStep(step) : 'stop');

  try {
    await runSteps(readySequence, runWhileUp);
    isSaveOpen = await runSteps(saveSequence, runWhileUp).catch((cause) => {
      throw new Error('SAVE_NOT_OPENED', { cause });
    });
    await runSteps(windowSequence, runWhileUp);
  } catch (error) {
    await shutdownCoordinator.request('normal');
    throw error;
  }

  /**
   * When each error was last recorded. Without this, an error that comes with every telemetry sample would push all others out of
   * the log.
   */
  const recordedAt = new Map<string, number>();
  return {
    recordError: (error) => {
      const context = diagnosticErrorContext(error);
      const text = JSON.stringify(context);
      const now = clock.monotonicNow();
      if (now - (recordedAt.get(text) ?? Number.NEGATIVE_INFINITY) < ERROR_PAUSE_MS) return;
      recordedAt.set(text, now);
      diagnostics.localDiagnostics.record({ event: 'ERROR_NOT_CAUGHT', context });
    },
    shutdownCoordinator,
    prepareForUpdateShutdown: () => shutdownCoordinator.request('update'),
    quitAndInstall,
  };
};
