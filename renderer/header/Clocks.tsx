import type { Airport } from '../../rules/records/airports.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { calcLocalStr, resolveUtcOffsetHours } from '../time/localTime.ts';
import { useUtcClock } from '../time/useMinute.ts';
import { useAnswer } from '../widgets/useAnswer.ts';
import { Figure } from './Figure.tsx';
import { formatUtcOffset } from './hudFigures.ts';

type Place = { readonly [Field in 'lat' | 'lon' | 'iso_country']: Airport[Field] | null };

const nowhere: Place = { lat: null, lon: null, iso_country: null };

/** Returns an airport's position and country. Until they are loaded, returns those of the previous airport. */
const useAirportPlace = (icao: string): Place =>
  useAnswer(() => window.airportsAPI.getByIcao(icao), [icao], null, '[HUD] The place of the airport is not known:', 'last') ??
  nowhere;

/** Shows UTC, and the local time where the player is. */
export const Clocks = () => {
  const icao = usePlayerStore(({ currentAirportIcao }) => currentAirportIcao);
  const { iso_country, lat, lon } = useAirportPlace(icao);
  const utc = useUtcClock();
  const offset = resolveUtcOffsetHours(iso_country, lat, lon);
  return (
    <div className="clocks">
      <Figure label="UTC">{utc}</Figure>
      <Figure label={`Local (${formatUtcOffset(offset)})`}>{calcLocalStr(offset, utc)}</Figure>
    </div>
  );
};
