import { useFlightScreen } from '../flight/flightScreen.ts';
import { isObstacle } from '../flight/nextStep.ts';
import { useNextStep } from '../flight/useNextStep.ts';
import { useShownMission } from '../flight/useShownMission.ts';
import { aircraftRecognitionMessage } from '../looks/aircraftNames.ts';
import { useSimConnectStore } from '../state/simConnectStore.ts';
import { fill, t } from '../texts/texts.ts';
import { aircraftSpecMismatchMessage } from './aircraftMismatch.ts';

/** Whether the aircraft in the simulator can fly the mission. Nothing while none is known, and no praise for a flight in vain. */
export const AircraftBanner = () => {
  const mission = useShownMission();
  const screen = useFlightScreen();
  const isConnected = useSimConnectStore(({ simConnected }) => simConnected === true);
  const hasObstacle = isObstacle(useNextStep());
  const { recognised, isAircraftMismatch } = screen;
  if (!isConnected || !recognised) return null;
  if (!isAircraftMismatch) {
    if (hasObstacle) return null;
    return <p className="aircraft-banner success">{fill(t('mas_ac_match'), { name: recognised.display_name })}</p>;
  }
  return (
    <p className="aircraft-banner warning" role="status">
      {recognised.matched ? aircraftSpecMismatchMessage(mission, screen) : t(aircraftRecognitionMessage(recognised))}
    </p>
  );
};
