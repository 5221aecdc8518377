/** Chooses an aircraft's registration, in the style of the country where it is bought. */
import { generateRegistration } from '../../rules/fleet/registration.ts';
import type { CatalogueAircraft } from '../../rules/records/aircraft.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { t } from '../texts/texts.ts';
import { showTradeNotice } from './tradeNotices.ts';

export interface AircraftIdentity {
  readonly country: string;
  readonly registration: string;
}

/** Chooses a registration for an aircraft that is bought at this airport. If that fails, tells the player and returns null. */
export const generateUnusedRegistration = async (
  airportIcao: string,
  aircraft: CatalogueAircraft,
): Promise<AircraftIdentity | null> => {
  try {
    const [airport, saved] = await Promise.all([window.airportsAPI.getByIcao(airportIcao), window.gameStateAPI.getAircraft()]);
    const country = airport?.iso_country.trim().toUpperCase();
    if (!country) throw new Error('AIRPORT_COUNTRY_MISSING');
    // The registrations in the save are checked, too, because the page's store leaves out aircraft whose airport is unknown.
    const fleet = [...usePlayerStore.getState().aircraft, ...saved];
    const inUse = new Set(fleet.flatMap(({ registration, reg }) => [registration, reg].filter((mark) => mark !== null)));
    return { country, registration: generateRegistration(country, aircraft, inUse, { rng: Math.random }) };
  } catch (error) {
    console.error('[aircraft-registration] acquisition airport', airportIcao, error);
    showTradeNotice(t('mkt_registration_unavailable'));
    return null;
  }
};
