import { expect, test, vi } from 'vitest';
import { releaseUnusedImageCache } from './imageCache.ts';

test('if several map layers are removed at once, the browser is told only once to release unused pictures', async () => {
  const clearUnusedImageCache = vi.fn();
  vi.stubGlobal('window', { appAPI: { clearUnusedImageCache } });
  for (const expected of [1, 2]) {
    releaseUnusedImageCache();
    releaseUnusedImageCache();
    await Promise.resolve();
    expect(clearUnusedImageCache).toHaveBeenCalledTimes(expected);
  }
});
