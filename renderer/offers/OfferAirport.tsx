import type { ReactNode } from 'react';
import { msfsAirportCode } from '../../rules/airports/airportCodesInSaveAndSimulator.ts';
import type { AirportWithRunways, Runway } from '../../rules/records/airports.ts';
import { countryName, regionalFlagSrc } from '../looks/countryFlagsAndNames.ts';
import { t } from '../texts/texts.ts';
import { RunwayBadges, WeatherBadge } from './badges.tsx';
import type { OfferFlightPlan } from './useOfferFlightPlan.ts';

interface PlannedRunway extends Pick<Runway, 'length_ft' | 'surface'> {
  readonly text: string;
}

/** Returns the runway that the flight plan names. Returns null when it names none, or is for another route. */
export const plannedRunway = (plan: OfferFlightPlan | null, side: 'dep' | 'arr'): PlannedRunway | null => {
  if (!plan?.fixes) return null;
  const { depRwy, depSid, depLengthFt, depSurface, arrRwy, arrStar, arrLengthFt, arrSurface } = plan.route;
  if (side === 'dep') {
    const text = [`RWY ${depRwy}`, depSid].filter(Boolean).join(' · ');
    return depRwy ? { text, length_ft: depLengthFt, surface: depSurface } : null;
  }
  const text = [arrStar, `RWY ${arrRwy}`].filter(Boolean).join(' · ');
  return arrRwy ? { text, length_ft: arrLengthFt, surface: arrSurface } : null;
};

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
        {planned && <b>{planned.text}</b>}
        <RunwayBadges runway={planned ?? airport?.runways[0]} />
      </>
    }
    town={airport?.municipality}
    country={airport?.iso_country}
  >
    {children}
  </AirportSummary>
);
