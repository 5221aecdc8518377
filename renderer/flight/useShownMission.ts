/** Passes the shown mission to all parts of the mission's screen, and computes the distances of its route. */
import { createContext, useContext } from 'react';
import { haversineNm } from '../../rules/flight/greatCircle.ts';
import type { ActiveMission } from '../../rules/records/mission.ts';
import type { ReceivedFlightData } from '../../rules/records/simulatorMessages.ts';
import { useSimConnectStore } from '../state/simConnectStore.ts';
import { distanceBetweenAirportsNm, type UnsavedFlightState, useUnsavedFlightState } from './unsavedFlightState.ts';
import { useIsRemainingDistanceUnknown } from './useFlightHint.ts';

/** The running mission, or the failed one while its notice shows. */
export const ShownMissionContext = createContext<ActiveMission | null>(null);

export const useShownMission = (): ActiveMission => {
  const mission = useContext(ShownMissionContext);
  if (!mission) throw new Error('NO_MISSION_SHOWN');
  return mission;
};

export const remainingNm = (sample: ReceivedFlightData | null, { arrival }: UnsavedFlightState): number | null =>
  sample && arrival && Math.round(haversineNm(sample.latitude, sample.longitude, arrival.lat, arrival.lon));

export const useDistanceBetweenAirports = (): number | null => useUnsavedFlightState(distanceBetweenAirportsNm);

export const useRemainingDistance = (): number | null => {
  const flight = useUnsavedFlightState();
  const isUnknown = useIsRemainingDistanceUnknown();
  return useSimConnectStore(({ flightData }) => (isUnknown ? null : remainingNm(flightData, flight)));
};
