import { quoteTravel } from '../../../rules/airports/travel.ts';
import type { AirportWithRunways } from '../../../rules/records/airports.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { useAirports } from '../../state/referenceData.ts';
import { getUtcNow } from '../../time/utcTime.ts';
import { useMapPopups } from '../mapPopups.ts';

/** What it takes to get there now, alone or as the player has chosen. */
export const useTravelQuote = (to: AirportWithRunways) => {
  const { currentAirportIcao: currentIcao, aircraft: fleet, assignedAircraftId, balance } = usePlayerStore();
  const from = useAirports((airports) => airports[currentIcao]);
  const isWithAircraft = useMapPopups((popups) => popups.isWithAircraft);
  const assigned = fleet.find(({ id }) => id === assignedAircraftId);
  const wish = { currentIcao, icao: to.icao, from, to, fleet, assigned, isWithAircraft, balance, now: getUtcNow() };
  return { ...quoteTravel(wish), balance };
};
