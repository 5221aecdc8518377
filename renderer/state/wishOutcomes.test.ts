import { expect, onTestFinished, test, vi } from 'vitest';

/** Imports the store again, as after a reload of the page. */
const load = async () => {
  vi.resetModules();
  return import('./wishOutcomes.ts');
};

test('messages that arrive while the title screen is open are still shown in the game, until the player confirms them', async () => {
  const stored = new Map<string, string>();
  vi.stubGlobal('sessionStorage', {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, value: string) => stored.set(key, value),
  });
  onTestFinished(() => void vi.unstubAllGlobals());
  const title = await load();
  title.tellPlayerWishOutcome('bought');
  title.tellPlayerWishOutcome('sold');

  const game = await load();
  expect(game.useWishOutcomes.getState().news).toEqual(['bought', 'sold']);
  game.dismissWishOutcomeMessage();
  expect((await load()).useWishOutcomes.getState().news).toEqual(['sold']);
});

test('the same reason for two refused purchases is told once, and doesn’t hide that the answer to a wish is missing', async () => {
  const { useWishOutcomes, tellOfMissingAnswer, tellPlayerOnce, dismissWishOutcomeMessage } = await load();
  tellOfMissingAnswer();
  tellPlayerOnce('too expensive');
  tellPlayerOnce('too expensive');
  dismissWishOutcomeMessage();
  expect(useWishOutcomes.getState()).toEqual({ isAnswerMissing: true, news: [] });
  dismissWishOutcomeMessage();
  expect(useWishOutcomes.getState().isAnswerMissing).toBe(false);
});
