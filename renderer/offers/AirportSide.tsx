import type { AirportWithRunways } from '../../rules/records/airports.ts';
import { msfsAirportCode } from '../../rules/staff/airportCode.ts';
import { countryName, regionalFlagSrc } from '../hub/weather/countries.ts';
import { t } from '../texts/texts.ts';
import { FlightCatBadge, RunwayBadges } from './badges.tsx';

interface Props {
  readonly icao: string;
  /** Null: there is none, or it is still being looked up. */
  readonly airport: AirportWithRunways | null;
}

/** One end of the flight. */
export const AirportSide = ({ icao, airport }: Props) => {
  const flag = regionalFlagSrc(airport?.iso_country);
  return (
    <div className="airport-side">
      <p>
        <strong>{msfsAirportCode(icao)}</strong>
        <FlightCatBadge icao={icao} />
      </p>
      <p className="name">{airport ? airport.name.trim() || '—' : t('mds_loading')}</p>
      <p>
        <RunwayBadges runway={airport?.runways[0]} />
      </p>
      <p className="town">
        {[airport?.municipality, countryName(airport?.iso_country)].filter(Boolean).join(', ')}
        {flag && <img src={flag} alt="" />}
      </p>
    </div>
  );
};
