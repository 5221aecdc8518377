/** Reads what the market shows: the hub, the catalogue, and the coupons that the company has. */
import { useEffect } from 'react';
import { usePlayerStore } from '../state/playerStore.ts';
import { readCoupons } from './items/useOwnedCoupons.ts';
import { leaveMarket, useMarket } from './marketStore.ts';

/** Reads the aircraft types. After a failure, the player can try again with a button. */
export const readMarketCatalogue = async (): Promise<void> => {
  useMarket.setState({ isCatalogueMissing: false });
  try {
    const types = await window.aircraftAPI.getAll();
    useMarket.setState({ catalogue: types.filter(({ pilot_only }) => pilot_only === 0) });
  } catch (error) {
    console.error('[MarketTab] Catalogue lookup failed', error);
    useMarket.setState({ isCatalogueMissing: true });
  }
};

export const readAircraftCoupons = async (): Promise<void> => {
  const coupons = await readCoupons();
  useMarket.setState({ coupons: coupons.filter(({ effectType }) => effectType === 'DISCOUNT_AIRCRAFT') });
};

const orReport = (what: string, reading: Promise<void>): void =>
  void reading.catch((error) => console.error(`[MarketTab] ${what} lookup failed`, error));

export const useMarketData = (): void => {
  const hubIcao = usePlayerStore(({ hubIcaos }) => hubIcaos[0]);
  useEffect(() => {
    useMarket.setState({ isOpen: true });
    void readMarketCatalogue();
    orReport('Discount inventory', readAircraftCoupons());
    return leaveMarket;
  }, []);
  useEffect(() => {
    useMarket.setState({ hub: null });
    if (!hubIcao) return;
    let hasMoved = false;
    const reading = window.airportsAPI.getByIcao(hubIcao).then((hub) => {
      if (!hasMoved) useMarket.setState({ hub });
    });
    orReport('Airport', reading);
    return () => {
      hasMoved = true;
    };
  }, [hubIcao]);
};
