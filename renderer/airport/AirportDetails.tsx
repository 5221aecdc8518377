import { msfsAirportCode } from '../../rules/airports/airportCodesInSaveAndSimulator.ts';
import type { AirportType, AirportWithRunways } from '../../rules/records/airports.ts';
import type { SimulatorAirport, SimulatorRunway, SimulatorRunwayEnd } from '../../rules/records/simulatorMessages.ts';
import { formatNumber } from '../texts/amounts.ts';
import { type TextKey, t } from '../texts/texts.ts';
import {
  airportFacilityCountryName,
  airportFacilityText,
  DASH_FOR_MISSING_TEXT,
  feetText,
  formatRunwayEnd,
  formatVisualGuidance,
  runwayApproachTypes,
} from './airportAndRunwayTexts.ts';
import { RunwayLightingDiagram } from './LightingDiagram.tsx';

const grades: Readonly<Record<AirportType, TextKey>> = {
  small_airport: 'ss_small_airport',
  medium_airport: 'ss_medium_airport',
  large_airport: 'ss_large_airport',
};

const Fact = ({ name, value }: { readonly name: TextKey; readonly value: string }) => (
  <div>
    <dt>{t(name)}</dt>
    <dd className={value === 'None' ? 'absent' : ''}>{value}</dd>
  </div>
);

interface EndProps {
  readonly runway: SimulatorRunway;
  readonly end: SimulatorRunwayEnd;
  readonly approaches: SimulatorAirport['approaches'];
}

const RunwayEnd = ({ runway, end, approaches }: EndProps) => {
  const { surface, lengthMeters, elevationMeters, centerlineLights, edgeLights } = runway;
  const label = formatRunwayEnd(end.number, end.designator);
  const types = runwayApproachTypes(approaches, end.number, end.designator);
  return (
    <li>
      <p>
        <b>RWY {label}</b> · {surface} · {feetText(lengthMeters)} ({formatNumber(Math.round(lengthMeters))} m) ·{' '}
        {t('afm_elevation')} {feetText(elevationMeters)}
      </p>
      <RunwayLightingDiagram runwayLabel={label} end={end} centerlineLights={centerlineLights} edgeLights={edgeLights} />
      <dl>
        <Fact name="afm_centerline" value={centerlineLights} />
        <Fact name="afm_edge" value={edgeLights} />
        <Fact name="afm_approach_lights" value={end.approachLights ?? DASH_FOR_MISSING_TEXT} />
        <Fact name="afm_papi_vasi" value={formatVisualGuidance(end.vasi)} />
      </dl>
      <p className="approaches">{types.map((type) => `${type} ${label}`).join(', ') || t('afm_no_approaches')}</p>
    </li>
  );
};

interface Props {
  readonly facility: SimulatorAirport;
  /** The airport in the reference data, for whatever the simulator leaves out. */
  readonly fallback: AirportWithRunways | null;
}

/** Shows an airport as the simulator describes it. */
export const FacilityView = ({ facility, fallback }: Props) => {
  const { transitionLevelMeters, transitionAltitudeMeters, runways, approaches } = facility;
  const place = [
    airportFacilityText(facility.cityState, fallback?.municipality),
    airportFacilityText(facility.region, fallback?.iso_region),
    airportFacilityCountryName(airportFacilityText(facility.country, fallback?.iso_country)),
  ].filter((text) => text !== DASH_FOR_MISSING_TEXT);
  return (
    <div className="facility">
      <h3>
        {msfsAirportCode(facility.icao)} <b>{airportFacilityText(facility.name, fallback?.name)}</b>
        {fallback && <small>{t(grades[fallback.type])}</small>}
      </h3>
      <p>{place.join(' · ') || DASH_FOR_MISSING_TEXT}</p>
      <p>
        {t('afm_transition_level')} {feetText(transitionLevelMeters)} · {t('afm_transition_altitude')}{' '}
        {feetText(transitionAltitudeMeters)}
      </p>
      <h4>{t('afm_runways')}</h4>
      {facility.hasAirport && facility.hasRunway ? (
        <ul>
          {runways.flatMap((runway, place) =>
            [runway.primary, runway.secondary].map((end, side) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: two runways of an airport can have the same data
              <RunwayEnd key={`${place} ${side}`} runway={runway} end={end} approaches={approaches} />
            )),
          )}
        </ul>
      ) : (
        <p>{t('afm_no_runways')}</p>
      )}
    </div>
  );
};
