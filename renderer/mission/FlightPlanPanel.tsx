import { useState } from 'react';
import type { AirportWithRunways } from '../../rules/records/airports.ts';
import { AirportReportButton } from '../airport/AirportFaultReportButton.tsx';
import { loadFlightPlan, plannedRunway, storeFlightPlan } from '../flight/loadedFlightPlan.ts';
import { useUnsavedFlightState } from '../flight/unsavedFlightState.ts';
import { useFlightPlannerWebsite } from '../flight/useFlightPlannerWebsite.ts';
import { useMissionStore } from '../state/missionStore.ts';
import type { PlannedRoute } from '../state/missionStoreTypes.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { formatRoute, isPlanFor } from '../state/simbriefFlightPlans.ts';
import { fill, t } from '../texts/texts.ts';
import './flightPlan.css';
import { msfsAirportCode } from '../../rules/airports/airportCodesInSaveAndSimulator.ts';
import { useShownMission } from '../flight/useShownMission.ts';
import { MetarCard } from './MetarCard.tsx';
import { useMissionWeather } from './useMissionWeather.ts';

const useFlightPlan = () => {
  const mission = useShownMission();
  const simbriefId = usePlayerStore((player) => player.simbriefId);
  const [isLoading, setIsLoading] = useState(false);
  const [error, setError] = useState('');

  const load = async () => {
    setIsLoading(true);
    setError('');
    try {
      const plan = await loadFlightPlan(simbriefId, mission);
      const { activeMission } = useMissionStore.getState();
      // If the mission has ended meanwhile, or the way back has begun, this flight plan is outdated.
      if (activeMission?.id !== mission.id || activeMission.departure !== mission.departure) return;
      storeFlightPlan(plan);
      if (!plan.fixes)
        setError(
          fill(t('mas_sb_route_mismatch'), {
            dep: msfsAirportCode(plan.route.routeDeparture),
            arr: msfsAirportCode(plan.route.routeArrival),
          }),
        );
    } catch (reason) {
      setError(`${t('mas_sb_load_fail')}: ${reason instanceof Error ? reason.message : String(reason)}`);
    } finally {
      setIsLoading(false);
    }
  };
  return { simbriefId, isLoading, error, load };
};

interface CardProps {
  readonly plan: PlannedRoute | null;
  readonly isFetched: boolean;
}

const Cards = ({ plan, isFetched }: CardProps) => {
  const mission = useShownMission();
  const airports: Readonly<Record<'dep' | 'arr', AirportWithRunways | null>> = {
    dep: useUnsavedFlightState((flight) => flight.departure),
    arr: useUnsavedFlightState((flight) => flight.arrival),
  };
  return (
    <div className="metar-cards">
      {(['dep', 'arr'] as const).map((side) => (
        <MetarCard
          key={side}
          side={side}
          icao={side === 'dep' ? mission.departure : mission.arrival}
          airport={airports[side]}
          planned={plannedRunway(plan, side)}
          isFetched={isFetched}
        />
      ))}
    </div>
  );
};

/** Shows the weather at both airports and the flight plan. */
export const FlightPlanPanel = () => {
  const mission = useShownMission();
  const { departure, arrival } = mission;
  const weather = useMissionWeather();
  const { simbriefId, isLoading, error, load } = useFlightPlan();
  const openPage = useFlightPlannerWebsite(mission, () => useMissionStore.getState().activeMission?.id === mission.id);
  const known = useMissionStore((store) => store.sbRouteInfo);
  const plan = known && isPlanFor(known, departure, arrival) ? known : null;
  const isLoaded = plan !== null && !error;
  return (
    <>
      <Cards plan={plan} isFetched={weather.isFetched} />
      <div className="flight-plan">
        <button type="button" onClick={openPage}>
          {t('mas_sb_open')}
        </button>
        {isLoaded && <span className="success">{t('mas_sb_loaded')}</span>}
        <button
          type="button"
          disabled={isLoading || !simbriefId}
          title={simbriefId ? undefined : t('mds_sb_no_id_title')}
          onClick={load}
        >
          {isLoading ? t('mds_sb_loading') : isLoaded ? '🔄 Reload' : t('mds_sb_load')}
        </button>
        <button type="button" disabled={weather.isRefreshing} aria-busy={weather.isRefreshing} onClick={weather.refresh}>
          {weather.isRefreshing ? t('mas_metar_loading') : '↻ METAR'}
        </button>
        <AirportReportButton departureIcao={departure} arrivalIcao={arrival} />
      </div>
      {error && (
        <p className="error" role="alert">
          ⚠ {error}
        </p>
      )}
      {plan?.route && (
        <p className="brief-row">
          <b>{t('mas_sb_route')}</b>
          <span className="route">{formatRoute(plan)}</span>
        </p>
      )}
    </>
  );
};
