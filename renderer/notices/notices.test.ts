import { expect, onTestFinished, test, vi } from 'vitest';
import type { UserStatusRow } from '../../rules/records/player.ts';
import { loadPage, partly } from '../state/testPage.ts';

const begin = async (user: Partial<UserStatusRow>) => {
  const sounds = vi.fn();
  vi.doMock('../sound/soundEffects.ts', () => ({ playSfx: sounds }));
  const { usePlayerStore, takeCalls } = await loadPage({ user: partly<UserStatusRow>(user) });
  const { closeLevelUp, followLevels, useLevelUp } = await import('./levelUps.ts');
  const { followReputation, useReputationRises } = await import('./reputationRises.ts');
  const { useCompletion } = await import('../settlement/completion.ts');
  const stop = followLevels();
  followReputation();
  takeCalls();
  return {
    sounds,
    takeCalls,
    closeLevelUp,
    followLevels,
    stop,
    useCompletion,
    change: usePlayerStore.setState,
    shown: () => useLevelUp.getState().shown,
    rises: () => useReputationRises.getState().rises.map(({ from, to }) => from + to),
  };
};

test('the levels of a flight are celebrated once, together, after its dialog', async () => {
  const game = await begin({ level: 4, level_up_modal_level: 4 });
  game.useCompletion.setState({ result: 'COMING' });
  game.change({ level: 5 });
  game.change({ level: 6 });
  expect(game.shown()).toBeNull();
  game.useCompletion.setState({ result: null });
  expect(game.shown()).toEqual({ fromLevel: 4, level: 6 });
  // One more while the dialog is open belongs to it.
  game.change({ level: 7 });
  expect(game.shown()).toEqual({ fromLevel: 4, level: 7 });
  expect(game.sounds).toHaveBeenCalledTimes(2);
  expect(game.takeCalls()).toContainEqual(['saveUser', { level_up_modal_level: 7 }]);
  game.closeLevelUp();
  game.change({ level: 6 });
  game.change({ level: 7 });
  expect(game.shown()).toBeNull();
});

test('a level that was reached before the page loaded is not celebrated, one that the server adds at the start is', async () => {
  const game = await begin({ level: 9, level_up_modal_level: 3 });
  game.change({ balance: 1 });
  expect(game.shown()).toBeNull();
  game.stop();
  game.change({ level: 10 });
  game.followLevels();
  expect(game.shown()).toEqual({ fromLevel: 9, level: 10 });
});

test('a company that comes from the server to an empty save has celebrated its levels long ago', async () => {
  const { usePlayerStore } = await loadPage({});
  const { followLevels, useLevelUp } = await import('./levelUps.ts');
  usePlayerStore.setState({ level: 12 });
  followLevels();
  expect(useLevelUp.getState().shown).toBeNull();
  usePlayerStore.setState({ level: 13 });
  expect(useLevelUp.getState().shown).toEqual({ fromLevel: 12, level: 13 });
});

test('leases that end while the title still shows are told one by one in the game, but not to the next player', async () => {
  const stored = new Map<string, string>();
  vi.stubGlobal('sessionStorage', {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, value: string) => stored.set(key, value),
  });
  onTestFinished(() => void vi.unstubAllGlobals());
  let tell: (lease: object) => void = () => undefined;
  /** The game is entered by a reload. */
  const load = async () => {
    await loadPage(null, {
      onLeaseReturned: (listener) => {
        tell = listener as typeof tell;
        return () => undefined;
      },
    });
    const leases = await import('./leaseReturns.ts');
    leases.followLeaseReturns();
    return { ...leases, told: () => leases.useLeaseReturns.getState().returned.map(({ eventId }) => eventId) };
  };
  await load();
  for (const eventId of [1, 2, 3]) tell({ eventId, aircraftName: 'C172', registration: 'HL1', requiredFee: null });
  const { confirmLeaseReturn, told } = await load();
  const { useAuthorityStore } = await import('../state/statusStores.ts');
  const { status, setStatus } = useAuthorityStore.getState();
  setStatus({ ...status, phase: 'READY' });
  confirmLeaseReturn();
  expect(told()).toEqual([2, 3]);
  setStatus({ ...status, phase: 'OFFLINE' });
  expect([told(), (await load()).told()]).toEqual([[], []]);
});

test('only a rise of the reputation into a better grade is told, however far it goes', async () => {
  const game = await begin({ reputation: 39 });
  for (const reputation of [41, 39, 85, 35, 45, 50]) game.change({ reputation });
  expect(game.rises()).toEqual(['CB', 'CA', 'CB']);
});
