import { isPayObstacle } from '../flight/flightHint.ts';
import { useUnsavedFlightState } from '../flight/unsavedFlightState.ts';
import { useFlightHint } from '../flight/useFlightHint.ts';
import { useShownMission } from '../flight/useShownMission.ts';
import { aircraftRecognitionMessage } from '../looks/aircraftNames.ts';
import { useSimConnectStore } from '../state/simConnectStore.ts';
import { fill, t } from '../texts/texts.ts';
import { aircraftSpecMismatchMessage } from './aircraftMismatch.ts';

/**
 * Shows whether the aircraft in the simulator fits the mission. If it fits, but something else keeps the flight from being paid,
 * the banner is hidden.
 */
export const AircraftBanner = () => {
  const mission = useShownMission();
  const flight = useUnsavedFlightState();
  const isConnected = useSimConnectStore(({ simConnected }) => simConnected === true);
  const hasObstacle = isPayObstacle(useFlightHint());
  const { recognised, isAircraftMismatch } = flight;
  if (!isConnected || !recognised) return null;
  if (!isAircraftMismatch) {
    if (hasObstacle) return null;
    return <p className="aircraft-banner success">{fill(t('mas_ac_match'), { name: recognised.display_name })}</p>;
  }
  return (
    <p className="aircraft-banner warning" role="status">
      {recognised.matched ? aircraftSpecMismatchMessage(mission, flight) : t(aircraftRecognitionMessage(recognised))}
    </p>
  );
};
