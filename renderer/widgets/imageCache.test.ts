import { expect, test, vi } from 'vitest';
import { releaseUnusedImageCache } from './imageCache.ts';

test('layers that go together release the page’s pictures once', async () => {
  const clearUnusedImageCache = vi.fn();
  vi.stubGlobal('window', { appAPI: { clearUnusedImageCache } });
  for (const expected of [1, 2]) {
    releaseUnusedImageCache();
    releaseUnusedImageCache();
    await Promise.resolve();
    expect(clearUnusedImageCache).toHaveBeenCalledTimes(expected);
  }
});
