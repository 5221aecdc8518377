/*
 * Turns one claim into a mission and hands that mission to the load and experience functions, so
 * the later expectations rest on fields that the conversion has set. The claim's pay differs from
 * the contract's listed pay, which shows which of them becomes the reward.
 */
import { expect, test } from 'vitest';
import type { CompetitiveClaim } from '../records/competitiveContracts.ts';
import { competitiveClaimToMission, competitiveMissionXpBase, resolveMissionRequiredLoad } from './missionFromClaimedContract.ts';
import { exampleContract } from './testContract.ts';

const claim: CompetitiveClaim = {
  contract: exampleContract,
  claim_request_id: 'r1',
  token: 'token',
  token_expires_at: '2026-10-24T13:40:00Z',
  claimed_at: '2026-10-23T13:40:00Z',
  claimed_aircraft_instance_id: 'a1',
  departure_deadline_at: '2026-10-23T14:40:00Z',
  claim_visible_until: '2026-10-23T14:00:00Z',
  base_reward_override: 119_000,
  started_at: '2026-10-23T13:45:00Z',
};

test("a claimed contract becomes a mission with the contract's pay and load", () => {
  const mission = competitiveClaimToMission(claim, 7);
  expect(mission).toMatchObject({
    id: 'competitive:c1:r1',
    offerId: 'competitive:c1:r1',
    aircraftCategory: 'Airliner',
    reward: 119_000,
    listedReward: 120_000,
    selectedAircraftId: 7,
    competitiveStartedAt: null,
  });
  // The claim has a start time in both cases, but it reaches the mission only once the contract's
  // status is `STARTED`.
  expect(
    competitiveClaimToMission({ ...claim, contract: { ...exampleContract, status: 'STARTED' } }, 7).competitiveStartedAt,
  ).toBe(claim.started_at);
  expect(resolveMissionRequiredLoad(mission, { cargoKg: 5, pax: 5 })).toEqual({ cargoKg: 0, pax: 120 });
  expect(resolveMissionRequiredLoad({}, { cargoKg: 5, pax: 5 })).toEqual({ cargoKg: 5, pax: 5 });

  // Half of 25 is 12.5, which rounds up to 13. A contract created one second before the switch at
  // 13:30:00 keeps the full 25.
  expect(competitiveMissionXpBase(mission, 25)).toBe(13);
  expect(competitiveMissionXpBase({ ...mission, competitiveCreatedAt: '2026-10-23T13:29:59.000Z' }, 25)).toBe(25);
  expect(competitiveMissionXpBase({ ...mission, isCompetitive: false }, 25)).toBe(25);
});
