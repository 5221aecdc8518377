import type { Airport } from '../../rules/records/airports.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { calcLocalStr, resolveUtcOffsetHours } from '../time/localTime.ts';
import { useUtcClock } from '../time/useCurrentMinute.ts';
import { useAsyncResult } from '../widgets/useAsyncResult.ts';
import { formatUtcOffset } from './hudFigures.ts';
import { LabelledFigure } from './LabelledFigure.tsx';

type Place = { readonly [Field in 'lat' | 'lon' | 'iso_country']: Airport[Field] | null };

const nowhere: Place = { lat: null, lon: null, iso_country: null };

/** Returns an airport's position and country. Until they are loaded, returns those of the previous airport. */
const useAirportPlace = (icao: string): Place =>
  useAsyncResult(
    () => window.airportsAPI.getByIcao(icao),
    [icao],
    null,
    '[HUD] The place of the airport is not known:',
    'last',
  ) ?? nowhere;

/** Shows UTC, and the local time where the player is. */
export const Clocks = () => {
  const icao = usePlayerStore(({ currentAirportIcao }) => currentAirportIcao);
  const { iso_country, lat, lon } = useAirportPlace(icao);
  const utc = useUtcClock();
  const offset = resolveUtcOffsetHours(iso_country, lat, lon);
  return (
    <div className="clocks">
      <LabelledFigure label="UTC">{utc}</LabelledFigure>
      <LabelledFigure label={`Local (${formatUtcOffset(offset)})`}>{calcLocalStr(offset, utc)}</LabelledFigure>
    </div>
  );
};
