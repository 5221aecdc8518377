/** The mark that an aircraft gets in the country where it is bought. */
import { generateRegistration } from '../../rules/fleet/registration.ts';
import type { CatalogueAircraft } from '../../rules/records/aircraft.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { t } from '../texts/texts.ts';
import { showNotice } from './Notice.tsx';

export interface AircraftIdentity {
  readonly country: string;
  readonly registration: string;
}

/** Null when none can be given; the player has then been told so. */
export const registerAt = async (airportIcao: string, aircraft: CatalogueAircraft): Promise<AircraftIdentity | null> => {
  try {
    const [airport, saved] = await Promise.all([window.airportsAPI.getByIcao(airportIcao), window.gameStateAPI.getAircraft()]);
    const country = airport?.iso_country.trim().toUpperCase();
    if (!country) throw new Error('AIRPORT_COUNTRY_MISSING');
    // The save may hold an aircraft that the page doesn't show: nobody knows where it is.
    const fleet = [...usePlayerStore.getState().aircraft, ...saved];
    const inUse = new Set(fleet.flatMap(({ registration, reg }) => [registration, reg].filter((mark) => mark !== null)));
    return { country, registration: generateRegistration(country, aircraft, inUse, { rng: Math.random }) };
  } catch (error) {
    console.error('[aircraft-registration] acquisition airport', airportIcao, error);
    showNotice(t('mkt_registration_unavailable'));
    return null;
  }
};
