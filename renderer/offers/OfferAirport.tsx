import type { ReactNode } from 'react';
import { msfsAirportCode } from '../../rules/airports/airportCodesInSaveAndSimulator.ts';
import type { AirportWithRunways } from '../../rules/records/airports.ts';
import type { PlannedRunway } from '../flight/loadedFlightPlan.ts';
import { countryName, regionalFlagSrc } from '../looks/countryFlagsAndNames.ts';
import { t } from '../texts/texts.ts';
import { RunwayBadges, WeatherBadge } from './badges.tsx';

interface EndProps {
  readonly icao: string;
  readonly name: string;
  readonly runway: ReactNode;
  readonly town: string | null | undefined;
  readonly country: string | null | undefined;
  /** Shown beside the airport's code. */
  readonly children?: ReactNode;
}

/** Shows the airport at one end of a flight. */
export const AirportSummary = ({ icao, name, runway, town, country, children }: EndProps) => {
  const flag = regionalFlagSrc(country);
  return (
    <div className="airport-side">
      <p>
        <strong>{msfsAirportCode(icao)}</strong>
        <WeatherBadge icao={icao} />
        {children}
      </p>
      <p>{name}</p>
      <p>{runway}</p>
      <p className="town">
        {[town, countryName(country)].filter(Boolean).join(', ')}
        {flag && <img src={flag} alt="" />}
      </p>
    </div>
  );
};

interface Props extends Pick<EndProps, 'icao' | 'children'> {
  /** Null while the airport is being loaded, or when the database doesn't have it. */
  readonly airport: AirportWithRunways | null;
  /** The runway of the flight plan, shown in place of the airport's longest one. */
  readonly planned: PlannedRunway | null;
}

export const OfferAirport = ({ icao, airport, planned, children }: Props) => (
  <AirportSummary
    icao={icao}
    name={airport ? airport.name.trim() || '—' : t('mds_loading')}
    runway={
      <>
        {planned && <b>{planned.names.join(' · ')}</b>}
        <RunwayBadges runway={planned ?? airport?.runways[0]} />
      </>
    }
    town={airport?.municipality}
    country={airport?.iso_country}
  >
    {children}
  </AirportSummary>
);
