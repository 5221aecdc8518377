/** What leasing an aircraft costs a week, in whole dollars. A running lease keeps the fee that it began with. */

import { ECONOMY_REBALANCE_EFFECTIVE_MS } from '../missions/baseRewardByAircraftCategory.ts';
import { floorDollars } from '../roundAndFormatDollars.ts';
import type { ServerMs } from '../times.ts';

/**
 * The weekly fees since the economy was rebalanced. Types that are missing here cost a share of their price, as all types did
 * before.
 */
const REBALANCED_WEEKLY_LEASES: Readonly<Record<string, number>> = {
  AL001: 3_000_000,
  AL002: 2_000_000,
  AL003: 2_000_000,
  AL004: 2_100_000,
  AL005: 4_500_000,
  AL006: 4_800_000,
  AL007: 6_000_000,
  AL008: 3_800_000,
  AL009: 1_500_000,
  AL010: 4_000_000,
  AL011: 1_900_000,
  AL012: 7_000_000,
  AL014: 3_000_000,
  AL015: 5_000_000,
  AL016: 3_000_000,
  AL017: 4_000_000,
  AL018: 2_250_000,
  AL019: 4_900_000,
  AL020: 5_800_000,
  AL021: 9_000_000,
  AL022: 1_800_000,
  AL023: 1_800_000,
  AL031: 4_200_000,
  JT001: 60_000,
  JT002: 100_000,
  JT003: 150_000,
  JT004: 300_000,
  JT005: 300_000,
  JT006: 180_000,
  JT007: 550_000,
  MP001: 30_000,
  MP002: 130_000,
  MP003: 25_000,
  MP004: 35_000,
  SP001: 5_000,
  SP002: 9_000,
  SP003: 16_000,
  SP004: 21_274,
  SP005: 8_000,
  SP006: 23_112,
  SP007: 19_000,
  SP011: 17_000,
  TP001: 35_000,
  TP002: 65_000,
  TP003: 60_000,
  TP004: 51_000,
  TP005: 100_000,
  TP006: 80_000,
  TP007: 285_000,
  TP008: 200_000,
  TP009: 100_000,
  TP010: 280_000,
  TP011: 360_000,
  TP012: 320_000,
  TP013: 55_000,
  TP014: 40_000,
};

/**
 * The prices from which the fees were computed before the economy was rebalanced. For other types, the catalogue's price counted.
 */
const LEGACY_LEASE_PRICE_BASIS: Readonly<Record<string, number>> = {
  TP004: 390_000,
  TP001: 250_000,
  SP011: 90_000,
  SP003: 85_000,
  AL023: 55_000_000,
  AL022: 58_000_000,
  AL018: 80_000_000,
  AL016: 130_000_000,
  AL001: 65_000_000,
  AL002: 52_000_000,
  AL004: 69_000_000,
  AL010: 63_000_000,
  AL009: 180_000_000,
  AL011: 52_000_000,
  AL012: 250_000_000,
  AL019: 250_000_000,
  AL020: 190_000_000,
  AL021: 300_000_000,
  JT001: 250_000,
  JT002: 600_000,
  JT005: 2_800_000,
  MP002: 350_000,
  TP002: 380_000,
  TP003: 230_000,
  TP005: 750_000,
  TP006: 600_000,
  TP007: 890_000,
  TP008: 550_000,
  TP009: 450_000,
};

/** The weekly fee as a share of the price: 0.2 up to a price of 100,000, falling to 0.01 at 500,000,000. */
const legacyLeaseRate = (price: number): number => Math.min(0.2, Math.max(0.01, 0.2 * (price / 100_000) ** -0.3517276415161203));

const shareOfPrice = (price: number): number => Math.floor(price * legacyLeaseRate(price));

export const leaseBaseFee = (aircraftId: string, priceNew: number, { now }: { readonly now: ServerMs }): number =>
  now < ECONOMY_REBALANCE_EFFECTIVE_MS
    ? shareOfPrice(LEGACY_LEASE_PRICE_BASIS[aircraftId] ?? priceNew)
    : (REBALANCED_WEEKLY_LEASES[aircraftId] ?? shareOfPrice(priceNew));

/** Returns the fee that the player pays. `hrDiscount` is a fraction, from the skill H11 of the HR staff. */
export const calculateLeaseWeeklyFee = (
  priceNew: number,
  hrDiscount: number,
  aircraftId: string,
  { now }: { readonly now: ServerMs },
): number => floorDollars(leaseBaseFee(aircraftId, priceNew, { now }) * (1 - hrDiscount));
