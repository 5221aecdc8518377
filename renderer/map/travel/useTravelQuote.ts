import { quoteTravel } from '../../../rules/airports/travel.ts';
import type { AirportWithRunways } from '../../../rules/records/airports.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { useAirports } from '../../state/referenceData.ts';
import { getUtcNow } from '../../time/utcTime.ts';
import { useMapPopups } from '../mapPopups.ts';

/** Returns what the journey costs now: for the player alone or, if they have chosen so, together with their aircraft. */
export const useTravelQuote = (to: AirportWithRunways) => {
  const { currentAirportIcao: currentIcao, aircraft: fleet, assignedAircraftId, balance } = usePlayerStore();
  const from = useAirports((airports) => airports[currentIcao]);
  const isWithAircraft = useMapPopups((popups) => popups.isWithAircraft);
  const assigned = fleet.find(({ id }) => id === assignedAircraftId);
  const wish = { currentIcao, icao: to.icao, from, to, fleet, assigned, isWithAircraft, balance, now: getUtcNow() };
  return { ...quoteTravel(wish), balance };
};
