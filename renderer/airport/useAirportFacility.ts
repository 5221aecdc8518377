/** What the simulator and the reference data say of an airport. */
import { useEffect, useState } from 'react';
import type { AirportWithRunways } from '../../rules/records/airports.ts';
import type { AirportFacility } from '../../rules/records/telemetry.ts';

interface FacilityAnswer {
  readonly state: 'loading' | 'ready' | 'failed' | 'unavailable';
  readonly facility: AirportFacility | null;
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

/** Asked once for each time that it is opened. */
export const useAirportFacility = (icao: string): FacilityAnswer & { readonly airport: AirportWithRunways | null } => {
  const [answer, setAnswer] = useState(loading);
  const [airport, setAirport] = useState<AirportWithRunways | null>(null);
  useEffect(() => {
    let isShown = true;
    setAnswer(loading);
    setAirport(null);
    void askSimulator(icao).then((answered) => isShown && setAnswer(answered));
    window.airportsAPI.getByIcao(icao).then(
      (known) => isShown && setAirport(known),
      // The simulator's own texts have to do.
      () => undefined,
    );
    return () => {
      isShown = false;
    };
  }, [icao]);
  return { ...answer, airport };
};
