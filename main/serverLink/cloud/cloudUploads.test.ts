import { expect, test, vi } from 'vitest';
import type { CloudTransfer } from '../../../bridge/saves.ts';
import { createRequestContext } from '../../requestContext.ts';
import { createCloudSaveUploads } from './cloudUploads.ts';

const play = () => {
  const server = { account: 'account:7' };
  const requestContext = createRequestContext(() => server.account);
  let revision = 0;
  const finish: (() => void)[] = [];
  const upload = vi.fn(
    () => new Promise<CloudTransfer>((resolve) => finish.push(() => resolve({ success: true, revision: ++revision }))),
  );
  const finishUpload = async () => {
    await vi.waitFor(() => expect(finish).not.toEqual([]));
    finish.shift()?.();
  };
  return { server, requestContext, upload, finishUpload, performCloudUpload: createCloudSaveUploads(requestContext, upload) };
};

test('whatever is asked for during an upload is one more upload, whose result everybody gets', async () => {
  const { performCloudUpload, upload, finishUpload } = play();
  const first = performCloudUpload();
  await vi.waitFor(() => expect(upload).toHaveBeenCalledOnce());
  const all = Promise.all([first, performCloudUpload(), performCloudUpload(), performCloudUpload()]);
  await finishUpload();
  await finishUpload();
  expect(await all).toEqual(Array(4).fill({ success: true, revision: 2 }));
  expect(upload).toHaveBeenCalledTimes(2);
});

test('another account gets an upload of its own, and the first one learns nothing', async () => {
  const { server, performCloudUpload, upload, finishUpload } = play();
  const first = performCloudUpload();
  await vi.waitFor(() => expect(upload).toHaveBeenCalledOnce());
  server.account = 'account:8';
  const second = performCloudUpload();
  await finishUpload();
  await finishUpload();
  expect(await Promise.all([first, second])).toEqual([{ success: false }, { success: true, revision: 2 }]);
});
