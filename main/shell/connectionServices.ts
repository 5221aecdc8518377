/** Creates the connections to game server and simulator, and the mirror, which writes the server's answers into the save. */
import path from 'node:path';
import { createRewardMailReceiver } from '../company/rewardMails.ts';
import { createCrashRecorder } from '../flight/aircraftCrash.ts';
import { recordLateDealAnswer } from '../market/aircraftDealAuditLog.ts';
import { createAuthorityState } from '../mirror/authorityStateMachine.ts';
import { createMirror } from '../mirror/mirror.ts';
import { createCloudBackupServices } from '../serverLink/cloud/cloudBackupServices.ts';
import { createServerEventReceiver, type ServerEventReceiver } from '../serverLink/events/serverEventReceiver.ts';
import { createGameServerClient } from '../serverLink/gameServerClient.ts';
import { createPageNotifications } from '../serverLink/pageNotifications.ts';
import { createRetrySchedule } from '../serverLink/retryPendingOperations.ts';
import { createSignIn } from '../serverLink/signIn/signIn.ts';
import { createServerShutdownListener } from '../serverShutdown/serverShutdownListener.ts';
import { createFlightSettlement } from '../serverShutdown/settleFlight.ts';
import { createSimulatorLink } from '../simulator/simulatorLink.ts';
import { createCoreUpdater, type GameUpdater } from '../updater/gameUpdater.ts';
import { createWorkerUpdateChannel } from '../updater/updateFeedFromGameServer.ts';
import type { LocalServices, ServiceSurroundings } from './localServices.ts';

export type ConnectionServices = ReturnType<typeof createConnectionServices>;

export const createConnectionServices = (
  { desktop, env, quit, quitAndInstall, getShutdownCoordinator }: ServiceSurroundings,
  local: LocalServices,
) => {
  const { shared, databaseFiles, authStorage, ownership, missionCrewCoordinator, missionCheckpoint, addresses } = local;
  const { diagnostics, pushToWindow, clock } = shared;
  const { packaged, folders } = desktop;
  const { workerBase } = addresses;
  const getClientVersion = () => desktop.version;

  // The next four services call others that are created after them, so their arrow functions must not be called before that.
  const signIn = createSignIn({
    ...shared,
    desktop,
    authStorage,
    ownership,
    signInAddresses: addresses.signIn,
    logoPath: path.join(folders.application, 'dist', 'pictures', 'images', 'bgimage', 'main', 'name.png'),
    devSecret: packaged ? undefined : env.WL_DEV_SAVE_SECRET,
    recheckUpdate: () => updater.recheckAfterLogin(),
    disconnectEvents: () => liveEvents.disconnectEvents(),
  });
  const authority = createAuthorityState({
    ...shared,
    ...signIn,
    connectEvents: () => liveEvents.connectEvents(),
    disconnectEvents: () => liveEvents.disconnectEvents(),
  });
  const mirror = createMirror({ ...shared, pendingRequests: () => gameServer.requestJournal.pending() });
  const serverShutdown = createServerShutdownListener({
    ...shared,
    quit,
    settle: (notice, afterDeadline) => flightSettlement.settleForServerMaintenance(notice, afterDeadline),
  });

  const liveEvents: ServerEventReceiver = createServerEventReceiver({
    ...shared,
    ...local.aircraftRecognition,
    ...signIn,
    ...serverShutdown,
    workerBase,
    getClientVersion,
    receiveRewardMailPush: createRewardMailReceiver({ ...shared, ...authority, ...mirror }),
  });
  const cloud = createCloudBackupServices({
    ...shared,
    ...databaseFiles,
    ...local.lastReconciledAccount,
    ...signIn,
    ...authority,
    ownership,
    packaged,
    workerBase,
  });
  const updater: GameUpdater = createCoreUpdater({
    channel: createWorkerUpdateChannel({ baseUrl: workerBase, getAuth: cloud.getCloudAuth, clock }),
    currentVersion: desktop.version,
    arch: process.arch,
    isPackaged: packaged,
    clock,
    platform: process.platform === 'win32' ? 'win' : process.platform,
    updater: { ...desktop.updater, quitAndInstall },
    prepareForUpdateShutdown: () => getShutdownCoordinator().request('update'),
    onStateChange: (state) => pushToWindow('update:state', state),
  });
  const retrySchedule = createRetrySchedule(clock);
  const pageNotifications = createPageNotifications(pushToWindow);
  const gameServer = createGameServerClient({
    ...shared,
    ...signIn,
    ...authority,
    ...serverShutdown,
    ...pageNotifications,
    onLateAnswer: (answer) => {
      recordLateDealAnswer(diagnostics, answer);
      pageNotifications.onLateAnswer(answer);
    },
    onServerAvailability: (availability) => {
      pageNotifications.onServerAvailability(availability);
      retrySchedule.onServerAvailability(availability);
    },
    applyMutation: mirror.commitTrustedMovementResponse,
    restoreMissionCrew: mirror.restoreMissionCrew,
    userData: folders.userData,
    ownership,
    missionCrewCoordinator,
    packaged,
    workerBase,
    notifyClientBelowMinimum: updater.notifyUnsupportedClient,
    getClientVersion,
  });
  const flightSettlement = createFlightSettlement({
    ...shared,
    ...gameServer,
    serverShutdown,
    ownership,
    missionCrewCoordinator,
    missionCheckpoint,
  });
  const simulatorLink = createSimulatorLink({ ...shared, ...liveEvents, ...createCrashRecorder(shared), desktop });

  return {
    signIn,
    authority,
    gameServer,
    mirror,
    retrySchedule,
    serverShutdown,
    flightSettlement,
    liveEvents,
    cloud,
    updater,
    simulatorLink,
  };
};
