import { msfsAirportCode } from '../../rules/airports/airportCodesInSaveAndSimulator.ts';
import type { AirportWithRunways, Runway } from '../../rules/records/airports.ts';
import { AP_TYPE_BG, AP_TYPE_COLOR, AP_TYPE_LABEL } from '../looks/airportLook.ts';
import { countryName, regionalFlagSrc } from '../looks/countryFlagsAndNames.ts';
import { formatNumber } from '../texts/amounts.ts';
import './airportCard.css';

const runwayEnds = ({ le_ident, he_ident }: Runway): string =>
  le_ident && he_ident ? `${le_ident}/${he_ident}` : le_ident || '—';

interface Props {
  readonly icao: string;
  readonly airport: AirportWithRunways | null;
  readonly isHub: boolean;
}

/** Shows the airport where the player is. */
export const AirportCard = ({ icao, airport, isHub }: Props) => {
  const flag = regionalFlagSrc(airport?.iso_country);
  const place = [airport?.municipality, countryName(airport?.iso_country)].filter(Boolean).join(' · ');
  return (
    <div>
      <p className="airport-code">
        <strong>{msfsAirportCode(icao)}</strong>
        {airport?.type && (
          <span className="badge" style={{ color: AP_TYPE_COLOR[airport.type], background: AP_TYPE_BG[airport.type] }}>
            {AP_TYPE_LABEL[airport.type]}
          </span>
        )}
        {isHub && <span className="badge hub">★ HUB</span>}
      </p>
      <h2>{airport?.name || '—'}</h2>
      <p className="airport-place">
        {place}
        {flag && <img src={flag} alt="" />}
      </p>
      <ul className="airport-runways">
        {airport?.runways.map((runway, rank) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: two runways of an airport can have the same data
          <li key={rank}>
            <b>{runwayEnds(runway)}</b>
            <span>{runway.length_ft && `${formatNumber(runway.length_ft)}ft`}</span>
            <span>{runway.surface}</span>
          </li>
        ))}
      </ul>
    </div>
  );
};
