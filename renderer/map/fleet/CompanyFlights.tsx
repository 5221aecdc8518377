import type { Point } from 'maplibre-gl';
import type { ReactNode } from 'react';
import { msfsAirportCode } from '../../../rules/airports/airportCodesInSaveAndSimulator.ts';
import { formatAircraftLabel } from '../../looks/aircraftNames.ts';
import type { OwnedAircraft } from '../../state/ownedAircraft.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { dollars, formatNumber } from '../../texts/amounts.ts';
import { hoursAndMinutes } from '../../texts/durations.ts';
import { fill, t } from '../../texts/texts.ts';
import { getUtcNow } from '../../time/utcTime.ts';
import { BesideMapPoint } from '../BesideMapPoint.tsx';
import type { GameMap } from '../gameMap.ts';
import { showCrewFlight, showFlightWithoutMission, useClosePopupWhenGone, useMapPopups } from '../mapPopups.ts';
import { FlightCrew } from './CrewFlightPopup.tsx';
import { FlightHistory } from './FlightHistory.tsx';
import { crewFlightStyle, styleOfFlightsWithoutMission } from './flightStyles.ts';
import { useCrewFlights, useFlightsWithoutMission } from './useCompanyFlights.ts';
import { useFlightLayer } from './useFlightLayer.ts';
import { useShowRequestedAircraft } from './useShowRequestedAircraft.ts';

/** The pixels between an aircraft and its card. On the right, they leave room for the name beside the aircraft. */
const gap = { right: 116, left: 16 };

interface CardProps {
  readonly at: Point;
  readonly className: string;
  readonly aircraft: OwnedAircraft | undefined;
  /** The aircraft's type, which is shown if the company no longer owns the aircraft. */
  readonly type: string;
  readonly from: string | null;
  readonly to: string;
  readonly secondsLeft: number;
  readonly onClose: () => void;
  readonly crew?: ReactNode;
  /** What the card tells of the mission. Absent for a flight without a mission. */
  readonly children?: ReactNode;
}

const FlightPopup = ({ at, className, aircraft, type, from, to, secondsLeft, onClose, crew, children }: CardProps) => (
  <BesideMapPoint at={at} gap={gap}>
    <section className={`panel company-flight ${className}`}>
      <h2>✈ {aircraft ? formatAircraftLabel(aircraft) : type}</h2>
      {crew}
      <p>
        {from ? msfsAirportCode(from) : '—'} → {msfsAirportCode(to)}
      </p>
      {children}
      <p>{fill(t('map_ai_eta'), { t: hoursAndMinutes(secondsLeft / 60) })}</p>
      <button type="button" className="quiet" onClick={onClose}>
        {t('map_ai_close')}
      </button>
    </section>
  </BesideMapPoint>
);

const CrewFlightCard = ({ id, at }: { readonly id: number; readonly at: Point }) => {
  const flight = usePlayerStore((player) => player.aiActiveMissions.find((mission) => mission.id === id));
  const aircraft = usePlayerStore((player) => player.aircraft.find((each) => each.id === flight?.aircraft_own_id));
  if (!flight) return null;
  return (
    <FlightPopup
      at={at}
      aircraft={aircraft}
      className="of-crew"
      type={flight.aircraft_id}
      from={flight.from_icao}
      to={flight.to_icao}
      secondsLeft={Math.max(0, flight.total_sec - flight.elapsed_sec)}
      onClose={() => useMapPopups.setState({ crewFlight: null })}
      crew={<FlightCrew flight={flight} />}
    >
      <p className="hint">
        {formatNumber(Math.round(flight.distance_nm))} NM · {flight.mission_type}
      </p>
      <p className="crew-reward">
        {t('map_ai_reward')} {dollars(flight.reward)}
      </p>
    </FlightPopup>
  );
};

const Crews = ({ map }: { readonly map: GameMap }) => {
  const flights = useCrewFlights();
  useFlightLayer(map, crewFlightStyle, showCrewFlight, flights);
  useShowRequestedAircraft(map, flights, showCrewFlight);
  const shown = useMapPopups(({ crewFlight }) => crewFlight);
  const aircraftId = usePlayerStore((player) => player.aiActiveMissions.find(({ id }) => id === shown?.id)?.aircraft_own_id);
  useClosePopupWhenGone('crewFlight', shown !== null && aircraftId === undefined);
  return (
    <>
      {shown && <CrewFlightCard {...shown} />}
      {aircraftId !== undefined && <FlightHistory key={aircraftId} map={map} aircraftId={aircraftId} />}
    </>
  );
};

/** Shows flights without a mission, such as ferries and deliveries. */
const Transits = ({ map }: { readonly map: GameMap }) => {
  const transits = useFlightsWithoutMission();
  useFlightLayer(map, styleOfFlightsWithoutMission, showFlightWithoutMission, transits);
  useShowRequestedAircraft(map, transits, showFlightWithoutMission);
  const shown = useMapPopups(({ transit }) => transit);
  const transit = transits.find(({ id }) => id === shown?.id);
  useClosePopupWhenGone('transit', shown !== null && !transit);
  if (!shown || !transit) return null;
  const { aircraft, leaves, toIcao, arrivesAt } = transit;
  return (
    <>
      <FlightPopup
        at={shown.at}
        aircraft={aircraft}
        className="in-transit"
        type=""
        from={leaves}
        to={toIcao}
        secondsLeft={Math.max(0, (arrivesAt - getUtcNow()) / 1000)}
        onClose={() => useMapPopups.setState({ transit: null })}
      />
      <FlightHistory key={aircraft.id} map={map} aircraftId={aircraft.id} />
    </>
  );
};

/** Shows the company's aircraft that fly without the player. */
export const CompanyFlights = ({ map }: { readonly map: GameMap }) => (
  <>
    <Crews map={map} />
    <Transits map={map} />
  </>
);
