/** The used aircraft for sale around the hub, each with its type and the airport where it is. */
import { useEffect } from 'react';
import { create } from 'zustand';
import { distanceNm } from '../../../rules/flight/greatCircle.ts';
import { getMarketCategory } from '../../../rules/market/aircraftForSale.ts';
import { getRegionCode } from '../../../rules/market/regions.ts';
import type { CatalogueAircraft, UsedAircraftRow } from '../../../rules/records/aircraft.ts';
import type { AirportWithRunways } from '../../../rules/records/airports.ts';
import type { ComputerClockMs } from '../../../rules/times.ts';
import { redrawPeriodicallyWhileSeen } from '../../attention.ts';
import { onEventWithinPage } from '../../state/eventsWithinPage.ts';
import { type MarketFilter, useMarket } from '../marketStore.ts';

export interface UsedOffer extends UsedAircraftRow {
  readonly aircraft: CatalogueAircraft;
  /** The airport where the aircraft is. Null when that airport is unknown. */
  readonly seller: AirportWithRunways | null;
  /** The distance from the seller to the hub. */
  readonly distNm: number | null;
}

interface UsedOffers {
  /** Null until they are read. */
  readonly offers: readonly UsedOffer[] | null;
  /** The current time, to leave out expired offers. It is updated while the player looks at the list. */
  readonly now: ComputerClockMs;
}

const useOfferStore = create<UsedOffers>(() => ({ offers: null, now: 0 }));

export const listUsedOffers = (
  offers: readonly UsedOffer[],
  now: ComputerClockMs,
  { category, sort }: MarketFilter,
): UsedOffer[] => {
  const shown = offers.filter(
    ({ expires_at, aircraft }) =>
      Date.parse(expires_at) > now &&
      (category === 'ALL' || getMarketCategory(aircraft.category, aircraft.engine_count ?? 1) === category),
  );
  if (sort === 'default') return shown;
  const [field, direction] = sort.split('_');
  const sign = direction === 'asc' ? 1 : -1;
  // An unknown distance comes last, whether the list is ascending or descending.
  const unknown = sign * Number.POSITIVE_INFINITY;
  const measure = ({ price, life_ratio, distNm }: UsedOffer): number =>
    ({ price, life: life_ratio, dist: distNm ?? unknown })[field as 'price' | 'life' | 'dist'];
  return shown.sort((a, b) => (measure(a) === measure(b) ? 0 : sign * (measure(a) < measure(b) ? -1 : 1)));
};

export const useUsedOffers = () => {
  const { offers, now } = useOfferStore();
  const choice = useMarket(({ choices }) => choices.used);
  const all = (offers ?? []).filter(({ expires_at }) => Date.parse(expires_at) > now);
  return { offers, all, shown: listUsedOffers(all, now, choice) };
};

const readOffers = async (hub: AirportWithRunways, catalogue: readonly CatalogueAircraft[]): Promise<UsedOffer[]> => {
  const regionCode = getRegionCode(hub.iso_country, hub.iso_region, hub.continent, hub.lon) ?? 'EU_W';
  await window.marketAPI.initUsed();
  const listings = await window.marketAPI.getUsedGlobal({ regionCode });
  const airports = new Map(
    await Promise.all(
      [...new Set(listings.map(({ icao }) => icao))].map(
        async (icao) => [icao, await window.airportsAPI.getByIcao(icao).catch(() => null)] as const,
      ),
    ),
  );
  return listings.flatMap((listing) => {
    const aircraft = catalogue.find(({ aircraft_id }) => aircraft_id === listing.aircraft_id);
    const seller = airports.get(listing.icao) ?? null;
    const distNm = seller && distanceNm(seller, hub);
    return aircraft ? [{ ...listing, aircraft, seller, distNm }] : [];
  });
};

/** Identifies the latest call of `loadUsedMarket`. Earlier calls are ignored, because the hub might have moved meanwhile. */
let reading: object | null = null;

/** Reads the offers again. If that fails, the earlier ones stay. */
export const loadUsedMarket = async (): Promise<void> => {
  const { hub, catalogue } = useMarket.getState();
  if (!catalogue) return;
  const own = {};
  reading = own;
  try {
    const offers = hub ? await readOffers(hub, catalogue) : [];
    if (reading === own) useOfferStore.setState({ offers, now: Date.now() });
  } catch (error) {
    console.error('[MarketTab] Used market lookup failed', error);
    if (reading === own) useOfferStore.setState(({ offers }) => ({ offers: offers ?? [] }));
  }
};

export const removeOffer = (id: number): void =>
  useOfferStore.setState(({ offers }) => ({ offers: offers?.filter((offer) => offer.id !== id) ?? null }));

const TICK_MS = 30_000;

/** Keeps the offers up to date while they are shown. An offer also disappears when a late answer confirms its purchase. */
export const useUsedMarket = (): void => {
  const { hub, catalogue } = useMarket();
  // biome-ignore lint/correctness/useExhaustiveDependencies: `loadUsedMarket` reads both values from the store
  useEffect(() => void loadUsedMarket(), [hub, catalogue]);
  useEffect(() => {
    const rest = redrawPeriodicallyWhileSeen(TICK_MS, () => useOfferStore.setState({ now: Date.now() }));
    const stopListening = onEventWithinPage('wl:used-market-finalized', ({ listingId }) => removeOffer(listingId));
    return () => {
      rest();
      stopListening();
      useOfferStore.setState({ offers: null });
    };
  }, []);
};
