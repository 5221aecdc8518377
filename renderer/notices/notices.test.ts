import { expect, onTestFinished, test, vi } from 'vitest';
import type { UserStatusRow } from '../../rules/records/player.ts';
import { castPartialObject, loadPage } from '../state/testStoresFilledFromSave.ts';

const begin = async (user: Partial<UserStatusRow>) => {
  const sounds = vi.fn();
  vi.doMock('../sound/soundEffects.ts', () => ({ playSfx: sounds }));
  const { usePlayerStore, takeCalls } = await loadPage({ user: castPartialObject<UserStatusRow>(user) });
  const { closeLevelUp, followPlayerLevel, useLevelUp } = await import('./levelUps.ts');
  const { followReputation, useReputationRises } = await import('./reputationRises.ts');
  const { useFlightResult } = await import('../settlement/completedFlightResult.ts');
  const stop = followPlayerLevel();
  followReputation();
  takeCalls();
  return {
    sounds,
    takeCalls,
    closeLevelUp,
    followPlayerLevel,
    stop,
    useFlightResult,
    change: usePlayerStore.setState,
    shown: () => useLevelUp.getState().shown,
    rises: () => useReputationRises.getState().rises.map(({ from, to }) => from + to),
  };
};

test('if one flight earns the player several levels, a single dialog celebrates them after the player has closed the flight’s result', async () => {
  const game = await begin({ level: 4, level_up_modal_level: 4 });
  game.useFlightResult.setState({ result: 'COMING' });
  game.change({ level: 5 });
  game.change({ level: 6 });
  expect(game.shown()).toBeNull();
  game.useFlightResult.setState({ result: null });
  expect(game.shown()).toEqual({ fromLevel: 4, level: 6 });
  // A level that is reached while the dialog is open is added to it.
  game.change({ level: 7 });
  expect(game.shown()).toEqual({ fromLevel: 4, level: 7 });
  expect(game.sounds).toHaveBeenCalledTimes(2);
  expect(game.takeCalls()).toContainEqual(['saveUser', { level_up_modal_level: 7 }]);
  game.closeLevelUp();
  game.change({ level: 6 });
  game.change({ level: 7 });
  expect(game.shown()).toBeNull();
});

test('only levels that are reached after the page has loaded are celebrated', async () => {
  const game = await begin({ level: 9, level_up_modal_level: 3 });
  game.change({ balance: 1 });
  expect(game.shown()).toBeNull();
  game.stop();
  game.change({ level: 10 });
  game.followPlayerLevel();
  expect(game.shown()).toEqual({ fromLevel: 9, level: 10 });
});

test('if the save was empty, levels that the company already had on the server aren’t celebrated', async () => {
  const { usePlayerStore } = await loadPage({});
  const { followPlayerLevel, useLevelUp } = await import('./levelUps.ts');
  usePlayerStore.setState({ level: 12 });
  followPlayerLevel();
  expect(useLevelUp.getState().shown).toBeNull();
  usePlayerStore.setState({ level: 13 });
  expect(useLevelUp.getState().shown).toEqual({ fromLevel: 12, level: 13 });
});

test('the player is told of each leased aircraft that was taken back before the game opened', async () => {
  const stored = new Map<string, string>();
  vi.stubGlobal('sessionStorage', {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, value: string) => stored.set(key, value),
  });
  onTestFinished(() => void vi.unstubAllGlobals());
  let tell: (lease: object) => void = () => undefined;
  /** Loads the page again, as happens when the player enters the game. */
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
  const { dismissLeaseReturnNotice, told } = await load();
  const { useAuthorityStore } = await import('../state/serverAndSimulatorStatus.ts');
  const { status, setStatus } = useAuthorityStore.getState();
  setStatus({ ...status, phase: 'READY' });
  dismissLeaseReturnNotice();
  expect(told()).toEqual([2, 3]);
  setStatus({ ...status, phase: 'OFFLINE' });
  expect([told(), (await load()).told()]).toEqual([[], []]);
});

test('a notice about the company’s reputation appears only when the reputation rises to a better grade', async () => {
  const game = await begin({ reputation: 39 });
  for (const reputation of [41, 39, 85, 35, 45, 50]) game.change({ reputation });
  expect(game.rises()).toEqual(['CB', 'CA', 'CB']);
});
