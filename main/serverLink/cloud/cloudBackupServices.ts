/** Provides the backup of the save on the game server: for the page, and for the code that closes the program. */
import type { PageCallHandlers } from '../../../bridge/pageApis.ts';
import type { SharedServices } from '../../services/sharedServices.ts';
import type { AuthData } from '../signIn/authStorage.ts';
import { type CloudSaveServices, createSaveUploaderAndRestorer } from './cloudSave.ts';
import { createCloudSaveUploads } from './cloudUploads.ts';
import { type CloudAuth, createCloudClient, LEGACY_CLOUD_SAVE_SLOT } from './saveBackupHttpClient.ts';

interface CloudServices
  extends Omit<CloudSaveServices, 'getCloudAuth' | 'uploadSaveToCloud' | 'downloadSaveFromCloud' | 'clock'>,
    Pick<SharedServices, 'clock'> {
  readonly loadAuthData: () => AuthData | null;
  readonly currentSaveToken: () => string | null;
  /** The address of the game server, without a slash at its end. */
  readonly workerBase: string;
  readonly packaged: boolean;
}

export type CloudBackupServices = ReturnType<typeof createCloudBackupServices>;

export const createCloudBackupServices = (services: CloudServices) => {
  const { requestContext, packaged, workerBase } = services;
  /** Null while nobody is signed in. */
  const getCloudAuth = (): CloudAuth | null => {
    const google_sub = services.loadAuthData()?.google_sub;
    const save_token = services.currentSaveToken();
    return google_sub && save_token ? { google_sub, save_token, baseUrl: workerBase } : null;
  };
  const client = createCloudClient(services.clock, !packaged);
  const { uploadCurrentCloudSnapshot, restoreCloudSave } = createSaveUploaderAndRestorer({
    ...services,
    ...client,
    getCloudAuth,
  });
  const performCloudUpload = createCloudSaveUploads(requestContext, (context) =>
    requestContext.run(uploadCurrentCloudSnapshot, context),
  );

  const handlers = {
    'cloudSave:trigger-upload': performCloudUpload,
    'cloudSave:check-status': async () => {
      const auth = getCloudAuth();
      return auth && client.getCloudSaveStatus(auth, LEGACY_CLOUD_SAVE_SLOT);
    },
    'cloudSave:restore': () => restoreCloudSave(),
    'mapTiles:get-key': async () => {
      const auth = getCloudAuth();
      if (!auth && !packaged) console.log('[map-key] status=skipped reason=not-logged-in');
      return auth && client.getMapTileKey(auth);
    },
  } satisfies Partial<PageCallHandlers>;
  return { ...client, getCloudAuth, performCloudUpload, restoreCloudSave, handlers };
};
