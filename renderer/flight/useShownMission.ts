/** Passes the shown mission to all parts of the mission's screen, and computes the distances of its route. */
import { createContext, useContext } from 'react';
import { haversineNm } from '../../rules/flight/greatCircle.ts';
import type { ActiveMission } from '../../rules/records/mission.ts';
import type { ReceivedFlightData } from '../../rules/records/simulatorMessages.ts';
import { useSimConnectStore } from '../state/simConnectStore.ts';
import { type FlightScreen, useFlightScreen } from './flightScreen.ts';
import { useHasUnknownProgress } from './useFlightHint.ts';

/** The running mission, or the failed one while its notice shows. */
export const ShownMissionContext = createContext<ActiveMission | null>(null);

export const useShownMission = (): ActiveMission => {
  const mission = useContext(ShownMissionContext);
  if (!mission) throw new Error('NO_MISSION_SHOWN');
  return mission;
};

/** Returns whole nautical miles, or null until both airports are known. */
export const totalDistanceNm = ({ departure, arrival }: FlightScreen): number | null =>
  departure && arrival && Math.round(haversineNm(departure.lat, departure.lon, arrival.lat, arrival.lon));

export const remainingNm = (sample: ReceivedFlightData | null, { arrival }: FlightScreen): number | null =>
  sample && arrival && Math.round(haversineNm(sample.latitude, sample.longitude, arrival.lat, arrival.lon));

export const useTotalDistance = (): number | null => useFlightScreen(totalDistanceNm);

export const useRemainingDistance = (): number | null => {
  const screen = useFlightScreen();
  const isInVain = useHasUnknownProgress();
  return useSimConnectStore(({ flightData }) => (isInVain ? null : remainingNm(flightData, screen)));
};
