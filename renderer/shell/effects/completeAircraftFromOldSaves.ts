/** Gives aircraft from older saves what they lack: a registration and a remaining lifetime. */
import { TOTAL_LIFE_HOURS } from '../../../rules/fleet/aircraftLifetimeAndSellPrice.ts';
import { getMaintenanceKey } from '../../../rules/fleet/maintenancePriceByAircraftCategory.ts';
import { generateRegistration } from '../../../rules/fleet/registration.ts';
import type { OwnedAircraft } from '../../state/ownedAircraft.ts';
import { usePlayerStore } from '../../state/playerStore.ts';

const BASE_LIFE_WEEKS = 52;

const register = async (fleet: readonly OwnedAircraft[]): Promise<void> => {
  const unregistered = fleet.filter(({ registration }) => !registration);
  if (unregistered.length === 0) return;
  const { hubIcaos, patchAircraftRegistration } = usePlayerStore.getState();
  const [hub] = hubIcaos;
  const country = (hub && (await window.airportsAPI.getByIcao(hub))?.iso_country) || '';
  const marksInUse = new Set(fleet.flatMap(({ registration }) => registration ?? []));
  for (const { id, aircraft_id } of unregistered) {
    try {
      const type = await window.aircraftAPI.getById(aircraft_id);
      const mark = generateRegistration(country, type ?? undefined, marksInUse, { rng: Math.random });
      marksInUse.add(mark);
      patchAircraftRegistration(id, mark, country, new Date().toISOString());
    } catch (error) {
      console.error('[aircraft-registration] legacy aircraft', id, error);
    }
  }
};

export const completeAircraftFromOldSaves = async (): Promise<void> => {
  const { aircraft: fleet, initAircraftLife, initAircraftLifeHours } = usePlayerStore.getState();
  for (const { id, category, base_life_weeks, remaining_life_base, remaining_life_hours } of fleet) {
    if (remaining_life_base === null) initAircraftLife(id, base_life_weeks ?? BASE_LIFE_WEEKS);
    if (remaining_life_hours === null) initAircraftLifeHours(id, TOTAL_LIFE_HOURS[getMaintenanceKey(category)]);
  }
  await register(fleet);
};
