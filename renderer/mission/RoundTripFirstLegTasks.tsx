import { msfsAirportCode } from '../../rules/airports/airportCodesInSaveAndSimulator.ts';
import { useUnsavedFlightState } from '../flight/unsavedFlightState.ts';
import { useShownMission } from '../flight/useShownMission.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { t } from '../texts/texts.ts';

/** Shows what the player still has to do on the first leg of a round trip. */
export const RoundTripFirstLegTasks = () => {
  const { isRoundTrip, leg, arrival } = useShownMission();
  const phase = useMissionStore((store) => store.phase);
  const leg1Done = useUnsavedFlightState((flight) => flight.leg1Done);
  if (!isRoundTrip || leg === 2) return null;
  const hasStopped = leg1Done || phase === 'INTER_STOP';
  const code = msfsAirportCode(arrival);
  const criteria: readonly (readonly [text: string, isDone: boolean])[] = [
    [code + t('mas_criteria_arrive_post'), hasStopped || phase === 'APPROACHING_ARRIVAL'],
    [t('mas_criteria_stop'), hasStopped],
    [code + t('mas_criteria_takeoff_post'), leg1Done],
  ];
  return (
    <section className="criteria">
      <h2>{t('mas_criteria_title')}</h2>
      <ul>
        {criteria.map(([text, isDone]) => (
          <li key={text} className={isDone ? 'success' : ''}>
            {isDone ? '✓' : '○'} {text}
          </li>
        ))}
      </ul>
    </section>
  );
};
