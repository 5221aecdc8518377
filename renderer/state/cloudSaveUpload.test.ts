import { expect, test, vi } from 'vitest';
import { loadPage } from './testStoresFilledFromSave.ts';

test("a newer delayed upload replaces an upload that is still waiting, but an immediate upload doesn't", async () => {
  vi.useFakeTimers();
  const triggerUpload = vi.fn().mockRejectedValueOnce(new Error('OFFLINE')).mockResolvedValue({ success: true });
  const { events } = await loadPage(null, { triggerUpload });
  const { triggerCloudSaveUpload } = await import('./cloudSaveUpload.ts');
  const uploadsAfter = async (ms: number) => {
    await vi.advanceTimersByTimeAsync(ms);
    return triggerUpload.mock.calls.length;
  };
  triggerCloudSaveUpload(5000);
  expect(await uploadsAfter(2000)).toBe(0);
  triggerCloudSaveUpload(5000, { silent: true });
  expect(await uploadsAfter(4000)).toBe(0);
  triggerCloudSaveUpload();
  expect(await uploadsAfter(0)).toBe(1);
  expect(events).toEqual(['wl:cloud-sync-start', 'wl:cloud-sync-end']);
  expect(await uploadsAfter(60_000)).toBe(2);
  expect(events).toHaveLength(2);
});
