/** Creates the services that work without the game server, such as the save. */
import path from 'node:path';
import type { Desktop } from '../../desktop/desktop.ts';
import type { ShellUpdater } from '../../desktop/programUpdaterTypes.ts';
import { createReferenceQueries } from '../../reference/referenceQueries.ts';
import { createRequestContext } from '../accountAndSaveOfRequest.ts';
import { type Clock, createClockWithServerTime } from '../clock.ts';
import { createDiagnostics } from '../diagnostics/diagnostics.ts';
import { createMissionSaveRequestsToPage } from '../flight/missionSaveRequestsToPage.ts';
import { createPushToWindow } from '../handlers.ts';
import { createDatabaseFileFinder } from '../reference/databaseFileFinder.ts';
import { createAccountSaveOwnership, createLastReconciledAccountTracker } from '../save/accountSaveOwnership.ts';
import { createMissionCrewCoordinator } from '../save/crewChangeQueue.ts';
import { createMailbox } from '../save/mailbox/mailbox.ts';
import { cipherSettings, createSaveCipher } from '../save/saveCipher.ts';
import { createSaveDatabaseAccess } from '../save/saveDatabaseAccess.ts';
import { createAuthStorage, SIGN_IN_FILE } from '../serverLink/signIn/authStorage.ts';
import type { SharedServices } from '../services/sharedServices.ts';
import { createAircraftRecognition } from '../simulator/recognition/aircraftRecognition.ts';
import type { MainWindow } from './mainWindow.ts';
import type { ShutdownCoordinator } from './programShutdown.ts';
import { findWebServiceAddresses } from './webServiceAddresses.ts';

export interface ServiceSurroundings {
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

export type LocalServices = ReturnType<typeof createLocalServices>;

export const createLocalServices = (surroundings: ServiceSurroundings) => {
  const { desktop, mainWindow, env, getShutdownCoordinator } = surroundings;
  const { application, userData } = desktop.folders;
  const addresses = findWebServiceAddresses(desktop.packaged, env);
  const clock = createClockWithServerTime(surroundings.clock);
  const pushToWindow = createPushToWindow(() => mainWindow.current);
  const databaseFiles = createDatabaseFileFinder(desktop);
  const reference = createReferenceQueries(databaseFiles);
  const save = createSaveDatabaseAccess({
    userData,
    cipher: createSaveCipher(cipherSettings),
    getMasterDbPath: databaseFiles.getMasterDbPath,
    getMasterEmployeesDb: reference.getMasterEmployeesDb,
    refuseWhenSealed: () => getShutdownCoordinator().refuseWhenSealed(),
  });
  const authStorage = createAuthStorage(path.join(userData, SIGN_IN_FILE), desktop.secrets, save.cipher);
  const ownership = createAccountSaveOwnership(userData, authStorage.load);
  const { currentAccountScope } = ownership;
  const requestContext = createRequestContext(currentAccountScope);
  const diagnostics = createDiagnostics({
    userData,
    application,
    packaged: desktop.packaged,
    currentAccountScope,
    clock,
    openGameState: () => save.connections['game_state.db'],
    getGameStateDb: save.getGameStateDb,
  });
  const mailbox = createMailbox({ save, reference, pushToWindow });
  const shared = { save, reference, mailbox, requestContext, diagnostics, pushToWindow, clock } satisfies SharedServices;

  return {
    shared,
    databaseFiles,
    authStorage,
    ownership,
    lastReconciledAccount: createLastReconciledAccountTracker(save, requestContext),
    missionCrewCoordinator: createMissionCrewCoordinator(),
    missionCheckpoint: createMissionSaveRequestsToPage({
      hasPage: () => mainWindow.current !== null,
      ask: (requestId) => pushToWindow('app:mission-checkpoint-request', requestId),
      clock,
    }),
    aircraftRecognition: createAircraftRecognition({ ...shared, userData, env }),
    addresses,
    /** The folder for downloaded maps. */
    tileCache: path.join(userData, addresses.tileCacheName),
  };
};
