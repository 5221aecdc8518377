/** Finds out why the company can't buy or lease an aircraft, before the server is asked. */
import { canPlayerAcquireAircraft } from '../../rules/market/aircraftForSale.ts';
import { canOperateAtAirport } from '../../rules/missions/missionAirportsByAircraftClass.ts';
import type { CatalogueAircraft } from '../../rules/records/aircraft.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { fill, type TextKey, t } from '../texts/texts.ts';
import { hangarCapacity } from './aircraftPurchaseLimitsAndDiscounts.ts';
import { aircraftAcquisitionRatingNotice, hubIncompatibleMessage } from './aircraftPurchaseRefusalTexts.ts';
import { useMarket } from './marketStore.ts';

type Wanted = Pick<CatalogueAircraft, 'category' | 'engine_count' | 'size' | 'allowed_airport_types'>;

const officeNames: Readonly<Record<number, TextKey>> = {
  1: 'cp_office_name_1',
  2: 'cp_office_name_2',
  3: 'cp_office_name_3',
  4: 'cp_office_name_4',
};

/** Returns the reason in the player's language, or null when there is none. `price` is what has to be paid at once. */
export const findPurchaseObstacle = (aircraft: Wanted, price: number, isUsed = false): string | null => {
  const { pilotRatingIndex, aircraft: fleet, balance, officeLevel } = usePlayerStore.getState();
  const { hub } = useMarket.getState();
  if (!canPlayerAcquireAircraft(pilotRatingIndex, aircraft)) {
    return aircraftAcquisitionRatingNotice(pilotRatingIndex, aircraft, isUsed);
  }
  if (!hub) return t('mkt_hub_ap_not_found');
  if (!canOperateAtAirport(aircraft.allowed_airport_types, hub.type)) {
    return hubIncompatibleMessage(aircraft.allowed_airport_types);
  }
  const max = hangarCapacity();
  const office = officeNames[officeLevel];
  if (fleet.length >= max) return fill(t('mkt_hangar_no_space'), { office: office ? t(office) : '', max });
  return balance < price ? t('mkt_buy_no_bal') : null;
};
