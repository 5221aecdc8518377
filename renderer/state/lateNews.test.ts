import { expect, onTestFinished, test, vi } from 'vitest';

/** A page that has just loaded. */
const load = async () => {
  vi.resetModules();
  return import('./lateNews.ts');
};

test('news that came at the title are read in the game, which a reload enters, and only once', async () => {
  const stored = new Map<string, string>();
  vi.stubGlobal('sessionStorage', {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, value: string) => stored.set(key, value),
  });
  onTestFinished(() => void vi.unstubAllGlobals());
  const title = await load();
  title.tellLateNews('bought');
  title.tellLateNews('sold');

  const game = await load();
  expect(game.useLateNews.getState().news).toEqual(['bought', 'sold']);
  game.confirmLateNews();
  expect((await load()).useLateNews.getState().news).toEqual(['sold']);
});
