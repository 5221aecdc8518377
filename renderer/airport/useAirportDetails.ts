/** Asks the simulator and the reference data about an airport. */
import type { AirportWithRunways } from '../../rules/records/airports.ts';
import type { SimulatorAirport } from '../../rules/records/simulatorMessages.ts';
import { useAirport } from '../state/referenceData.ts';
import { useAsyncResult } from '../widgets/useAsyncResult.ts';

interface FacilityAnswer {
  readonly state: 'loading' | 'ready' | 'failed' | 'unavailable';
  readonly facility: SimulatorAirport | null;
}

const loading: FacilityAnswer = { state: 'loading', facility: null };

const askSimulator = async (icao: string): Promise<FacilityAnswer> => {
  try {
    const answer = await window.simAPI.getAirportFacility(icao);
    console.log('[AirportFacilityModal] result', icao, answer);
    if (answer.ok) return { state: 'ready', facility: answer.facility };
    return { state: answer.reason === 'not-connected' ? 'unavailable' : 'failed', facility: null };
  } catch (error) {
    console.error('[AirportFacilityModal] request failed', error);
    return { state: 'failed', facility: null };
  }
};

/** Sends one request when the dialog opens, and another one only if the airport changes. */
export const useAirportDetails = (icao: string): FacilityAnswer & { readonly airport: AirportWithRunways | null } => {
  const answer = useAsyncResult(
    async () => ({ about: icao, answer: await askSimulator(icao) }),
    [icao],
    null,
    '[AirportFacilityModal] request failed',
  );
  const airport = useAirport(icao);
  return { ...(answer?.about === icao ? answer.answer : loading), airport };
};
