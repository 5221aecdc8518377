import { expect, test, vi } from 'vitest';
import type { CloudSaveTransferResult } from '../../../bridge/saves.ts';
import { createRequestContext } from '../../accountAndSaveOfRequest.ts';
import { createCloudSaveUploads } from './cloudUploads.ts';

const play = () => {
  const server = { account: 'account:7' };
  const requestContext = createRequestContext(() => server.account);
  let revision = 0;
  const finish: (() => void)[] = [];
  const upload = vi.fn(
    () => new Promise<CloudSaveTransferResult>((resolve) => finish.push(() => resolve({ success: true, revision: ++revision }))),
  );
  const finishUpload = async () => {
    await vi.waitFor(() => expect(finish).not.toEqual([]));
    finish.shift()?.();
  };
  return { server, requestContext, upload, finishUpload, performCloudUpload: createCloudSaveUploads(requestContext, upload) };
};

test('all requests for a backup that arrive during an upload share one further upload', async () => {
  const { performCloudUpload, upload, finishUpload } = play();
  const first = performCloudUpload();
  await vi.waitFor(() => expect(upload).toHaveBeenCalledOnce());
  const all = Promise.all([first, performCloudUpload(), performCloudUpload(), performCloudUpload()]);
  await finishUpload();
  await finishUpload();
  expect(await all).toEqual(Array(4).fill({ success: true, revision: 2 }));
  expect(upload).toHaveBeenCalledTimes(2);
});

test('if the account changes during an upload, the new account gets an upload of its own', async () => {
  const { server, performCloudUpload, upload, finishUpload } = play();
  const first = performCloudUpload();
  await vi.waitFor(() => expect(upload).toHaveBeenCalledOnce());
  server.account = 'account:8';
  const second = performCloudUpload();
  await finishUpload();
  await finishUpload();
  expect(await Promise.all([first, second])).toEqual([{ success: false }, { success: true, revision: 2 }]);
});
