/** Shows small coloured badges for offers and airports. */
import type { ReactNode } from 'react';
import type { Runway } from '../../rules/records/airports.ts';
import type { MissionAircraftClass, MissionType } from '../../rules/records/mission.ts';
import { toTintStyle } from '../looks/tintStyle.ts';
import { formatNumber } from '../texts/amounts.ts';
import { getCachedMetar, isUnknown } from '../weather/metarCache.ts';
import { catBg, catColor } from '../weather/metarsAndFlightCategories.ts';

/** The background colours of the badges for mission types. They are dark enough for white text. */
export const MISSION_TYPE_STYLE: Readonly<Record<MissionType, string>> = {
  PAX: '#4a90d9',
  Cargo: '#b8860b',
  VIP: '#8e44ad',
  MEDEVAC: '#e74c3c',
  Charter: '#16a085',
  Training: '#7f8c8d',
  Survey: '#27ae60',
  Ferry: '#2980b9',
  Smuggling: '#2c3e50',
};

const CAT_COLOR: Readonly<Record<MissionAircraftClass, string>> = {
  Single: '#27ae60',
  Multi: '#4a90d9',
  Jet: '#9b59b6',
  Airliner: '#c47a00',
};

interface Props {
  readonly color: string;
  readonly children: ReactNode;
}

/** Shows the text in the given colour, on a faint shade of it. */
export const TintedBadge = ({ color, children }: Props) => (
  <span className="badge tinted" style={toTintStyle(color)}>
    {children}
  </span>
);

export const SolidColourBadge = ({ color, children }: Props) => (
  <span className="badge" style={{ background: color }}>
    {children}
  </span>
);

export const MissionClassBadge = ({ missionClass }: { readonly missionClass: MissionAircraftClass }) => (
  <TintedBadge color={CAT_COLOR[missionClass]}>{missionClass.toUpperCase()}</TintedBadge>
);

/**
 * Shows the flight category, such as VFR, from the latest weather report for the airport or a nearby one. Shows nothing without a
 * report.
 */
export const WeatherBadge = ({ icao }: { readonly icao: string }) => {
  const category = getCachedMetar(icao)?.flightCat;
  return (
    category && (
      <span className="badge weather" style={{ color: catColor[category], background: catBg[category] }}>
        {category}
      </span>
    )
  );
};

/** Shows the flight category, or a placeholder if there is no weather report. */
export const FlightCatBadge = ({ icao }: { readonly icao: string }) =>
  getCachedMetar(icao)?.flightCat ? (
    <WeatherBadge icao={icao} />
  ) : (
    <span className="badge muted">{isUnknown(icao) ? 'Unknown' : '—'}</span>
  );

const paved = ['Asphalt', 'Concrete'];

/** Shows a runway's length and surface, as far as they are known. */
export const RunwayBadges = ({ runway }: { readonly runway: Pick<Runway, 'length_ft' | 'surface'> | null | undefined }) => (
  <>
    {runway?.length_ft && <span>{formatNumber(Math.round(runway.length_ft))}ft</span>}
    {runway?.surface &&
      (paved.includes(runway.surface) ? (
        <SolidColourBadge color="#4a90d9">{runway.surface}</SolidColourBadge>
      ) : (
        <TintedBadge color="#e67e22">{runway.surface}</TintedBadge>
      ))}
  </>
);
