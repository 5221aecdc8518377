import { expect, test } from 'vitest';
import { findHubOutlook, type HubOutlook, type HubWish } from './hubEligibility.ts';

const aircraft = (category: 'Single Piston' | 'Turboprop' | 'Jet', status: '대기중' | '정비중' = '대기중') => ({
  category,
  status,
  ai_status: 'IDLE' as const,
});
const piston = aircraft('Single Piston');
const settled: HubWish = {
  fleet: [piston],
  hubIcao: 'RKPU',
  currentIcao: 'RKSI',
  hubType: 'small_airport',
  currentType: 'medium_airport',
  officeLevel: 2,
  hubTransferUsed: true,
  balance: 20_000,
};

test.each<[string, Partial<HubWish>, Partial<HubOutlook>]>([
  ['can move', {}, { canDesignate: true, transfer: { amount: 20_000, isRefund: false, isFree: false } }],
  ['lacks a dollar', { balance: 19_999 }, { isEligible: true, canDesignate: false }],
  ['is here already', { currentIcao: 'RKPU' }, { isAlreadyHub: true, isEligible: false }],
  ['has aircraft in the workshop', { fleet: [aircraft('Jet', '정비중')] }, { maintenanceCount: 1, canDesignate: false }],
  ['has only piston aircraft', { currentType: 'large_airport' }, { isLargeBlocked: true, isEligible: false }],
  [
    'has one that is large enough',
    { currentType: 'large_airport', fleet: [piston, aircraft('Turboprop')] },
    { isEligible: true },
  ],
  ['has no aircraft', { fleet: [], hubIcao: null }, { hasEligible: false, canDesignate: false }],
  ['settles for the first time', { hubIcao: null, hubType: undefined, balance: 0 }, { canDesignate: true }],
  ['doesn’t know the airport yet', { currentType: undefined }, { isEligible: false }],
])('a company that %s', (_, wish, outlook) => {
  expect(findHubOutlook({ ...settled, ...wish })).toMatchObject(outlook);
});
