import { expect, test } from 'vitest';
import { contractRequirementsOf } from '../../rules/missions/aircraftUnsuitableForContract.ts';
import { exampleContract } from '../../rules/missions/testContract.ts';
import type { CatalogueAircraft } from '../../rules/records/aircraft.ts';
import type { CompetitiveContract } from '../../rules/records/competitiveContracts.ts';
import { parseServerTimeMs } from '../../rules/times.ts';
import { castPartialObject } from '../state/testStoresFilledFromSave.ts';
import { explainUnsuitableAircraft, listEligibleTypes } from './aircraftForContracts.ts';
import { type ContractFilter, initialFilter, listShownContracts } from './shownContracts.ts';

const contract = (contract_id: string, change: Partial<CompetitiveContract>): CompetitiveContract => ({
  ...exampleContract,
  contract_id,
  status: 'AVAILABLE',
  expires_at: '2026-11-01T13:00:00Z',
  ...change,
});
const contracts = [
  contract('far', { current_base_reward: 300 }),
  contract('over', { expires_at: '2026-11-01T12:00:00Z' }),
  contract('taken', { status: 'CLAIMED', claim_visible_until: '2026-11-01T12:01:00Z', current_base_reward: 100 }),
  contract('gone', { status: 'CLAIMED', claim_visible_until: '2026-11-01T12:00:00Z' }),
  contract('near', { required_class: 'JET', current_base_reward: 200, expires_at: '?' }),
];
const airliner = castPartialObject<CatalogueAircraft>({
  aircraft_id: 'AL002',
  short_name: 'A320',
  category: 'Airliner',
  pax_capable: 1,
  max_pax: 150,
  mission_dist_min_nm: 200,
  range_nm: 3000,
  allowed_airport_types: 'medium,large',
});

test.each<[string, Partial<ContractFilter>, CatalogueAircraft | undefined, string]>([
  ['sorted by pay', {}, undefined, 'far near taken'],
  [
    'sorted by the distance to the departure airport, unknown distances last',
    { sort: 'distance-asc' },
    undefined,
    'near far taken',
  ],
  ['only those for one class', { classes: ['JET'] }, undefined, 'near'],
  ['only those that the player’s aircraft can fly', { isOwnOnly: true }, airliner, 'far taken'],
  ['none for the player’s aircraft while its type is unknown', { isOwnOnly: true }, undefined, ''],
])('the board sorts and filters contracts as the player has chosen (%s)', (_, filter, ownType, shown) => {
  const distances = new Map([
    ['far', 900],
    ['near', 10],
  ]);
  const surroundings = { now: parseServerTimeMs('2026-11-01T12:00:00Z'), ownType, distances };
  const arranged = listShownContracts(contracts, { ...initialFilter, ...filter }, surroundings);
  expect(arranged.map(({ contract_id }) => contract_id).join(' ')).toBe(shown);
});

test('aircraft types with the same short name are listed once, and marked as owned if the company has one of them', () => {
  const types = [airliner, { ...airliner, aircraft_id: 'AL003' }, { ...airliner, short_name: 'B738', max_pax: 10 }];
  const eligible = listEligibleTypes(types, contractRequirementsOf(exampleContract), [{ aircraft_id: 'AL003' }]);
  expect(eligible).toEqual([{ shortName: 'A320', isOwned: true }]);
  expect(listEligibleTypes(types, contractRequirementsOf(exampleContract, null), [])).toEqual([]);
});

test.each([
  [undefined, 'unavailable', 'miss_err_no_aircraft_detail'],
  [{ status: '대기중' }, 'class', 'cmp_reason_class'],
  [{ status: '정비중' }, 'unavailable', 'cmp_claim_maintenance'],
  [{ remaining_life_hours: 0 }, 'unavailable', 'miss_err_grounded'],
  [{ status: 'FERRY' }, 'unavailable', 'miss_err_on_air'],
  [{ status: '대기중' }, null, null],
] as const)('the player sees why their aircraft can’t take a contract (aircraft: %j, reason: %s)', (aircraft, reason, text) => {
  expect(explainUnsuitableAircraft(aircraft && castPartialObject(aircraft), reason)).toBe(text);
});
