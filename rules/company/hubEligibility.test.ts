import { expect, test } from 'vitest';
import { checkHubEligibility, type HubEligibility, type HubSituation } from './hubEligibility.ts';

const aircraft = (category: 'Single Piston' | 'Turboprop' | 'Jet', status: '대기중' | '정비중' = '대기중') => ({
  category,
  status,
  ai_status: 'IDLE' as const,
});
const piston = aircraft('Single Piston');
const settled: HubSituation = {
  fleet: [piston],
  hubIcao: 'RKPU',
  currentIcao: 'RKSI',
  hubType: 'small_airport',
  currentType: 'medium_airport',
  officeLevel: 2,
  hubTransferUsed: true,
  balance: 20_000,
};

test.each<[string, Partial<HubSituation>, Partial<HubEligibility>]>([
  ['possible with enough money', {}, { canDesignate: true, transfer: { amount: 20_000, isRefund: false, isFree: false } }],
  ['impossible if it lacks a dollar', { balance: 19_999 }, { isEligible: true, canDesignate: false }],
  ['impossible if the airport is already its hub', { currentIcao: 'RKPU' }, { isAlreadyHub: true, isEligible: false }],
  [
    'impossible while one of its aircraft is in maintenance',
    { fleet: [aircraft('Jet', '정비중')] },
    { maintenanceCount: 1, canDesignate: false },
  ],
  [
    'impossible if the airport is large and the company has only piston aircraft',
    { currentType: 'large_airport' },
    { isLargeBlocked: true, isEligible: false },
  ],
  [
    'possible if the airport is large and the company also has a turboprop',
    { currentType: 'large_airport', fleet: [piston, aircraft('Turboprop')] },
    { isEligible: true },
  ],
  ['impossible without any aircraft', { fleet: [], hubIcao: null }, { hasEligible: false, canDesignate: false }],
  [
    'possible without money if the company has no hub yet',
    { hubIcao: null, hubType: undefined, balance: 0 },
    { canDesignate: true },
  ],
  ["impossible while the type of the airport isn't known", { currentType: undefined }, { isEligible: false }],
])('the company can move its hub only if its money, its aircraft and the new airport allow this: %s', (_, change, found) => {
  expect(checkHubEligibility({ ...settled, ...change })).toMatchObject(found);
});
