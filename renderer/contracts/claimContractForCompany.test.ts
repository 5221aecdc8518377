import { expect, test, vi } from 'vitest';
import { exampleContract } from '../../rules/missions/testContract.ts';
import type { AirportNameAndPosition } from '../../rules/records/airports.ts';
import { loadPage } from '../state/testStoresFilledFromSave.ts';

const ends: readonly [AirportNameAndPosition, AirportNameAndPosition] = [
  { icao: 'RKSI', name: 'Incheon', lat: 37, lon: 126 },
  { icao: 'RJTT', name: 'Haneda', lat: 35, lon: 139 },
];
const claimed = {
  contract: { ...exampleContract, current_base_reward: 90_000 },
  claim_request_id: 'r1',
  token: 'signed',
  base_reward_override: 120_000,
  started_at: null,
};

const open = async (...answers: unknown[]) => {
  const competitiveContractClaim = vi.fn(async () => answers.shift());
  // In these tests, requests for the weather never get an answer.
  const page = await loadPage(null, { competitiveContractClaim, get: () => new Promise(() => undefined) });
  const { claimContractForCompany } = await import('./claimContractForCompany.ts');
  return { ...page, competitiveContractClaim, claim: () => claimContractForCompany(exampleContract, 7, ends) };
};

const knowWeather = async () => {
  const { getUtcNow } = await import('../time/utcTime.ts');
  const { storeMetar } = await import('../weather/metarCache.ts');
  storeMetar('RKSI', 'RKSI 301200Z 36012KT 9999 FEW035', getUtcNow());
  storeMetar('RJTT', 'RJTT 301200Z 36012KT 0400 FG', getUtcNow());
};

test('a claimed contract becomes the active mission, with the pay that the board has shown', async () => {
  const { claim, useMissionStore, competitiveContractClaim } = await open({ ok: true, data: claimed });
  await knowWeather();
  // The second click comes before the answer to the first.
  expect(await Promise.all([claim(), claim()])).toEqual([{ kind: 'claimed' }, { kind: 'nothing' }]);
  expect(competitiveContractClaim.mock.calls).toEqual([['c1', 7]]);
  expect(useMissionStore.getState().activeMission).toMatchObject({
    token: 'signed',
    selectedAircraftId: 7,
    reward: 120_000,
    listedReward: 120_000,
    expectedWeather: { departure: 'VFR', arrival: 'LIFR' },
  });
});

test('a claim is refused if another company has already claimed the contract', async () => {
  const { claim, useMissionStore } = await open({ ok: false, code: 'ALREADY_CLAIMED' }, { ok: true, data: claimed });
  await knowWeather();
  expect(await claim()).toEqual({ kind: 'refused', code: 'ALREADY_CLAIMED' });
  expect(useMissionStore.getState().activeMission).toBeNull();
  expect(await claim()).toEqual({ kind: 'claimed' });
});

test('a contract is claimed within seconds even if the weather can’t be loaded', async () => {
  const { claim, competitiveContractClaim } = await open({ ok: true, data: claimed });
  vi.useFakeTimers();
  const claiming = claim();
  await vi.advanceTimersByTimeAsync(5000);
  expect(competitiveContractClaim).toHaveBeenCalledTimes(1);
  expect(await claiming).toEqual({ kind: 'claimed' });
  vi.useRealTimers();
});
