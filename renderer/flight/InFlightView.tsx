import { useEffect, useState } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { msfsAirportCode } from '../../rules/airports/airportCodesInSaveAndSimulator.ts';
import { leasePreflightLabel } from '../../rules/fleet/leasedAircraftReservationBeforeDeparture.ts';
import { distanceNm, haversineNm } from '../../rules/flight/greatCircle.ts';
import { isArrivalCompletionGroundContact } from '../../rules/flight/groundContact.ts';
import { radiusForAirportType } from '../../rules/flight/rulesByMissionPhase.ts';
import type { Airport, AirportWithRunways } from '../../rules/records/airports.ts';
import type { ActiveMission } from '../../rules/records/mission.ts';
import { drawWhileSeen } from '../attention.ts';
import { useMissionStore } from '../state/missionStore.ts';
import type { MissionState } from '../state/missionStoreTypes.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { useAirport } from '../state/referenceData.ts';
import { formatNumber } from '../texts/amounts.ts';
import { t } from '../texts/texts.ts';
import { useUtcClock } from '../time/useCurrentMinute.ts';
import { calcLocalStr } from '../weather/airportTime.ts';
import { FactRow } from '../widgets/FactRow.tsx';
import { cockpitPicture, type PositionAndCountry, pickCockpitSourceCategory } from './cockpitPictureByAircraftCategory.ts';
import { currentFlightStage } from './currentFlightStage.ts';
import { isPayObstacle } from './flightHint.ts';
import { PhaseRow } from './PhaseRow.tsx';
import { formatFlightHint, useFlightHint, useIsRemainingDistanceUnknown } from './useFlightHint.ts';
import './inFlight.css';
import { type SimConnect, useSimConnectStore } from '../state/simConnectStore.ts';

const DAYTIME_MS = 600_000;

/** Returns the aircraft's position or, without a sample from the simulator, the player's airport in the save. */
const whereabouts = (airport: Airport | null): PositionAndCountry | null => {
  const { flightData } = useSimConnectStore.getState();
  if (flightData) return { country: null, lat: flightData.latitude, lon: flightData.longitude };
  return airport && { country: airport.iso_country, lat: airport.lat, lon: airport.lon };
};

interface CockpitProps {
  readonly category: string | undefined;
  readonly airport: Airport | null;
}

/** Shows the view from the cockpit. Its pictures fade into each other as the day goes on. */
const Cockpit = ({ category, airport }: CockpitProps) => {
  const isSeen = useSimConnectStore(({ flightData }) => flightData !== null);
  const [pictures, setPictures] = useState<readonly string[]>([]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the first sample (`isSeen`) can bring another position
  useEffect(() => {
    const look = () => {
      const place = whereabouts(airport);
      if (!place) return;
      const next = cockpitPicture(category, place);
      setPictures((shown) => (shown.at(-1) === next ? shown : [...shown.slice(-1), next]));
    };
    return drawWhileSeen(DAYTIME_MS, look);
  }, [category, airport, isSeen]);
  return pictures.map((picture) => <img key={picture} className="cockpit" src={picture} alt="" />);
};

interface Progress {
  readonly remainingNm: number | null;
  readonly percent: number;
}

const flightProgress = (
  from: Airport | null,
  to: Airport | null,
  { phase, aiProgressGate: gate }: Pick<MissionState, 'phase' | 'aiProgressGate'>,
  hasLanded: boolean,
  { flightData: sample }: Pick<SimConnect, 'flightData'>,
): Progress => {
  if (!to) return { remainingNm: null, percent: 0 };
  // Without a sample, for example after a restart of the game, the save still shows that the player has landed.
  if (!sample && hasLanded) return { remainingNm: 0, percent: 100 };
  const total = from && distanceNm(from, to);
  const isOnItsWay = phase !== 'IDLE' && phase !== 'AT_DEPARTURE';
  const left = sample && isOnItsWay ? haversineNm(sample.latitude, sample.longitude, to.lat, to.lon) : total;
  if (left === null) return { remainingNm: null, percent: 0 };
  const contact = { phase, atArrivalClose: left <= radiusForAirportType(to.type), ...sample };
  const hasArrived =
    sample?.onGround === true &&
    contact.atArrivalClose &&
    !gate.blockedByInvalidResume &&
    (gate.postArrivalGraceGranted || isArrivalCompletionGroundContact(contact));
  const remainingNm = hasArrived ? 0 : Math.round(left);
  const flown = total ? Math.round((1 - left / total) * 100) : 0;
  return { remainingNm, percent: remainingNm === 0 ? 100 : Math.min(100, Math.max(0, flown)) };
};

const LocalTime = ({ name, airport }: { readonly name: string; readonly airport: Airport | null }) => {
  const utc = useUtcClock();
  return <FactRow name={name}>{airport ? calcLocalStr(airport.iso_country, airport.lat, airport.lon, utc) : '—'}</FactRow>;
};

const Code = ({ icao }: { readonly icao: string }) => {
  const hub = usePlayerStore((player) => player.hubIcaos[0]);
  return <b className={icao === hub ? 'hub' : ''}>{msfsAirportCode(icao)}</b>;
};

interface Props {
  readonly mission: ActiveMission;
  /** The player's airport in the save. It doesn't change until the flight is paid. */
  readonly airport: AirportWithRunways | null;
}

const FlightCard = ({ mission }: Pick<Props, 'mission'>) => {
  const { departure, arrival, selectedAircraftId } = mission;
  const isLeased = usePlayerStore(({ aircraft }) => Boolean(aircraft.find(({ id }) => id === selectedAircraftId)?.lease_due_at));
  // The origin is the mission's `departure`, not the player's airport in the save. That airport changes only when the flight is
  // paid, so on the way back of a round trip it is the destination.
  const [origin, destination] = [useAirport(departure), useAirport(arrival)];
  const phase = useMissionStore((store) => store.phase);
  const hint = useFlightHint();
  const isUnknown = useIsRemainingDistanceUnknown();
  const aiProgressGate = useMissionStore((store) => store.aiProgressGate);
  const hasLanded = useMissionStore((store) => currentFlightStage(store) !== 'FLYING');
  const { remainingNm, percent } = useSimConnectStore(
    useShallow((link) => flightProgress(origin, isUnknown ? null : destination, { phase, aiProgressGate }, hasLanded, link)),
  );
  return (
    <section className="flight-card" data-panel="airport">
      <div className="codes">
        <p>
          <small>{t('map_confirm_orig')}</small>
          <Code icao={departure} />
        </p>
        <span aria-hidden="true">✈</span>
        <p>
          <small>{t('map_confirm_dest')}</small>
          <Code icao={arrival} />
        </p>
      </div>
      {phase === 'IDLE' && <p className="waiting-note">{t(leasePreflightLabel(mission, isLeased))}</p>}
      {isPayObstacle(hint) && (
        <p className="error" role="alert">
          {formatFlightHint(hint, mission)}
        </p>
      )}
      <div className="route-progress">
        <progress value={percent} max={100} aria-label={t('mas_dist_rem')} />
        <b>{percent}%</b>
      </div>
      {remainingNm !== null && (
        <p>
          {t('mas_dist_rem')} <b>{formatNumber(remainingNm)} NM</b>
        </p>
      )}
      <h2>LOCAL TIME</h2>
      <dl>
        <LocalTime name={t('main_inflight_dep_ap')} airport={origin} />
        <LocalTime name={t('main_inflight_arr_ap')} airport={destination} />
      </dl>
    </section>
  );
};

/** Shows the home screen while the player has a mission: the cockpit, and how far the flight has come. */
export const InFlightView = ({ mission, airport }: Props) => {
  const own = usePlayerStore(({ aircraft }) => aircraft.find(({ id }) => id === mission.selectedAircraftId)?.category);
  return (
    <>
      <Cockpit category={pickCockpitSourceCategory(mission, own)} airport={airport} />
      <div className="dusk" />
      <FlightCard mission={mission} />
      <section className="flight-steps" data-panel="steps">
        <PhaseRow />
        <p className="on-air">
          <span className="phase-pulse" />
          {t('main_onair_badge')}
        </p>
      </section>
    </>
  );
};
