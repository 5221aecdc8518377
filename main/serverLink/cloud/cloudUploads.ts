/**
 * Uploads the save, but never twice at once. If more requests come during an upload, one more upload follows, and all requests
 * get the result of the last upload.
 */
import type { CloudSaveTransferResult } from '../../../bridge/saves.ts';
import type { RequestContext, RequestContextService } from '../../accountAndSaveOfRequest.ts';
import { createConcurrentCallDeduplicator } from '../concurrentCallDeduplicator.ts';

const failed: CloudSaveTransferResult = { success: false };

export const createCloudSaveUploads = (
  { capture, isCurrent }: Pick<RequestContextService, 'capture' | 'isCurrent'>,
  upload: (context: RequestContext) => Promise<CloudSaveTransferResult>,
) => {
  // Each request context has its own uploads, so that nobody joins the upload of another account, or of another save.
  const uploads = createConcurrentCallDeduplicator();
  const wantedAgain = new Set<string>();

  const uploadWhileWanted = async (context: RequestContext, key: string): Promise<CloudSaveTransferResult> => {
    let result: CloudSaveTransferResult = failed;
    do {
      wantedAgain.delete(key);
      if (!isCurrent(context)) return failed;
      result = await upload(context);
    } while (wantedAgain.has(key));
    return isCurrent(context) ? result : failed;
  };

  return (): Promise<CloudSaveTransferResult> => {
    const context = capture();
    const key = JSON.stringify(context);
    if (uploads.isRunning(key)) wantedAgain.add(key);
    return uploads.run(key, () => uploadWhileWanted(context, key));
  };
};
