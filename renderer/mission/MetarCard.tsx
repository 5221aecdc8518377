import { msfsAirportCode } from '../../rules/airports/airportCodesInSaveAndSimulator.ts';
import type { AirportWithRunways, Runway } from '../../rules/records/airports.ts';
import { AirportFacilityButton } from '../airport/AirportDetailsButton.tsx';
import type { PlannedRunway } from '../flight/loadedFlightPlan.ts';
import { countryName, regionalFlagSrc } from '../looks/countryFlagsAndNames.ts';
import { RunwayBadges, WeatherBadge } from '../offers/badges.tsx';
import { formatNumber } from '../texts/amounts.ts';
import { t } from '../texts/texts.ts';
import { getCachedMetar } from '../weather/metarCache.ts';
import './metarCard.css';
import { parseClouds, parseQnh, parseTemp, parseVis, parseWind } from './shortWeatherReportTexts.ts';

interface Props {
  readonly icao: string;
  readonly side: 'dep' | 'arr';
  readonly airport: AirportWithRunways | null;
  /** The runway that the loaded flight plan uses at this airport. */
  readonly planned: PlannedRunway | null;
  /** Whether the first request for the weather is over. */
  readonly isFetched: boolean;
}

const longestOf = (runways: readonly Runway[]): Runway | undefined =>
  runways.reduce<Runway | undefined>(
    (best, one) => (best && (best.length_ft ?? 0) >= (one.length_ft ?? 0) ? best : one),
    undefined,
  );

const RunwayLine = ({ planned, airport }: Pick<Props, 'planned' | 'airport'>) => {
  if (planned) {
    const { names, length_ft, surface } = planned;
    return (
      <p className="runway">
        <b>{names.join('  ')}</b>
        {length_ft && <span>{[`${formatNumber(length_ft)}ft`, surface].filter(Boolean).join(' · ')}</span>}
      </p>
    );
  }
  const longest = longestOf(airport?.runways ?? []);
  if (!longest) return null;
  // The database doesn't name the runways of some airfields.
  const ends = [longest.le_ident, longest.he_ident].filter(Boolean).join('/');
  return (
    <p className="runway">
      {ends && <b>{ends}</b>}
      <RunwayBadges runway={longest} />
    </p>
  );
};

const ReportRows = ({ raw }: { readonly raw: string }) => {
  const isFine = /\bCAVOK\b/.test(raw);
  const rows = [
    ['🌬️', parseWind(raw)],
    ['👁️', isFine ? 'CAVOK' : parseVis(raw)],
    ...(isFine ? [] : [['☁️', parseClouds(raw)]]),
    ['🌡️', parseTemp(raw)],
    ['📡', parseQnh(raw)],
  ];
  return (
    <>
      <p className="raw" title={raw}>
        {raw}
      </p>
      <ul>
        {rows.map(([sign, text]) => (
          <li key={sign}>
            <span aria-hidden="true">{sign}</span>
            {text}
          </li>
        ))}
      </ul>
    </>
  );
};

/** Shows an airport of the mission with its runway and its weather. */
export const MetarCard = ({ icao, side, airport, planned, isFetched }: Props) => {
  const metar = getCachedMetar(icao);
  const place = [airport?.municipality, countryName(airport?.iso_country)].filter(Boolean).join(', ');
  const flag = regionalFlagSrc(airport?.iso_country);
  return (
    <article className="metar-card">
      <h2>
        {msfsAirportCode(icao)}
        <small>{t(side === 'dep' ? 'mas_depart' : 'mas_arrive')}</small>
        <WeatherBadge icao={icao} />
        {side === 'arr' && <AirportFacilityButton icao={icao} />}
      </h2>
      {airport && <p className="name">{airport.name}</p>}
      <p className="town">
        {place} {flag && <img src={flag} alt="" />}
        {metar?.nearestIcao && (
          <span className="badge muted" title={t('mas_metar_no_data')}>
            📍 {msfsAirportCode(metar.nearestIcao)}
            {t('mas_metar_nearest')}
            {metar.nearestDistNm}nm)
          </span>
        )}
        {airport?.elevation_ft != null && <span>ELEV {formatNumber(Math.round(airport.elevation_ft))} ft</span>}
      </p>
      <RunwayLine planned={planned} airport={airport} />
      {metar ? <ReportRows raw={metar.raw} /> : <p className="raw">{t(isFetched ? 'mas_metar_no_data' : 'mas_metar_loading')}</p>}
    </article>
  );
};
