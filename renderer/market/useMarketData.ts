/** Reads what the market shows: the hub, the catalogue, and the coupons that the company has. */
import { useEffect } from 'react';
import { usePlayerStore } from '../state/playerStore.ts';
import { leaveMarket, useMarket } from './marketStore.ts';

/** After a failure the player can ask for another try. */
export const readCatalogue = async (): Promise<void> => {
  useMarket.setState({ isCatalogueMissing: false });
  try {
    const types = await window.aircraftAPI.getAll();
    useMarket.setState({ catalogue: types.filter(({ pilot_only }) => pilot_only === 0) });
  } catch (error) {
    console.error('[MarketTab] Catalogue lookup failed', error);
    useMarket.setState({ isCatalogueMissing: true });
  }
};

export const readCoupons = async (): Promise<void> => {
  const [stacks, items] = await Promise.all([window.inventoryAPI.getAll(), window.itemsAPI.getAll()]);
  const coupons = items.flatMap((item) => {
    const quantity = stacks.find(({ item_id }) => item_id === item.item_id)?.quantity ?? 0;
    return item.effect_type === 'DISCOUNT_AIRCRAFT' && quantity > 0 ? [{ ...item, quantity }] : [];
  });
  useMarket.setState({ coupons });
};

const orReport = (what: string, reading: Promise<void>): void =>
  void reading.catch((error) => console.error(`[MarketTab] ${what} lookup failed`, error));

export const useMarketData = (): void => {
  const hubIcao = usePlayerStore(({ hubIcaos }) => hubIcaos[0]);
  useEffect(() => {
    useMarket.setState({ isOpen: true });
    void readCatalogue();
    orReport('Discount inventory', readCoupons());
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
