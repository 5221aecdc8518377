/** The state that the three views of the market share, until the player leaves the market. */
import { create } from 'zustand';
import type { MarketCategory } from '../../rules/market/aircraftForSale.ts';
import type { CatalogueAircraft } from '../../rules/records/aircraft.ts';
import type { AirportWithRunways } from '../../rules/records/airports.ts';
import type { Coupon } from './items/useOwnedCoupons.ts';

export type MarketView = 'buy' | 'used' | 'sell';
export type SortField = 'price' | 'life' | 'dist';
export type Sort = 'default' | `${SortField}_${'asc' | 'desc'}`;

export interface MarketFilter {
  readonly category: MarketCategory | 'ALL';
  readonly sort: Sort;
}

/** An aircraft that has just become the company's. */
interface Acquisition {
  readonly name: string;
  /** The path of the picture, or an empty string. */
  readonly image: string;
  readonly registration: string;
  /** How long the aircraft is still on its way to the hub. 0 when it is there already. */
  readonly arrivesInMs: number;
}

interface Market {
  /** Whether the player is in the market. After the player has left, a late answer must not open a dialog there. */
  readonly isOpen: boolean;
  readonly view: MarketView;
  readonly choices: Readonly<Record<'buy' | 'used', MarketFilter>>;
  /** Null until the hub's airport is read, and for a company without a hub. */
  readonly hub: AirportWithRunways | null;
  /** All types that a company can own. Null until they are read. */
  readonly catalogue: readonly CatalogueAircraft[] | null;
  /** Whether the last attempt to read the catalogue has failed. */
  readonly isCatalogueMissing: boolean;
  /** The coupons for buying aircraft, the best first. */
  readonly coupons: readonly Coupon[];
  readonly acquisition: Acquisition | null;
}

const everything: MarketFilter = { category: 'ALL', sort: 'default' };
const initial: Market = {
  isOpen: false,
  view: 'buy',
  choices: { buy: everything, used: everything },
  hub: null,
  catalogue: null,
  isCatalogueMissing: false,
  coupons: [],
  acquisition: null,
};

export const useMarket = create<Market>(() => initial);

export const leaveMarket = (): void => useMarket.setState(initial);
export const showView = (view: MarketView): void => useMarket.setState({ view });
/** Opens the `AcquiredAircraftDialog`. Returns false when the player isn't in the market to see it. */
export const showAcquiredAircraftDialog = (acquisition: Acquisition): boolean => {
  const { isOpen } = useMarket.getState();
  if (isOpen) useMarket.setState({ acquisition });
  return isOpen;
};
export const closeAcquiredAircraftDialog = (): void => useMarket.setState({ acquisition: null });

/** Reduces the number of these coupons by one. */
export const removeUsedCoupon = (itemId: string): void =>
  useMarket.setState(({ coupons }) => ({
    coupons: coupons
      .map((coupon) => (coupon.itemId === itemId ? { ...coupon, quantity: coupon.quantity - 1 } : coupon))
      .filter(({ quantity }) => quantity > 0),
  }));

export const changeMarketFilter = (view: 'buy' | 'used', change: Partial<MarketFilter>): void =>
  useMarket.setState(({ choices }) => ({ choices: { ...choices, [view]: { ...choices[view], ...change } } }));
