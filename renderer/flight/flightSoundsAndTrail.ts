/** Plays a chime before the descent, makes the music fade out before the landing, and records the flown route for the map. */

import { haversineNm } from '../../rules/flight/greatCircle.ts';
import { MUSIC_FADE_OUT_START_NM, shouldPlayTodAlert } from '../../rules/flight/soundsFromTopOfDescent.ts';
import { isMissionTelemetryFresh } from '../../rules/flight/telemetryChecks.ts';
import type { MissionPhase } from '../../rules/records/mission.ts';
import type { FlightValidation } from '../../rules/records/missionProgress.ts';
import type { ReceivedFlightData } from '../../rules/records/simulatorMessages.ts';
import { playSfx } from '../sound/soundEffects.ts';
import { sendEventWithinPage } from '../state/eventsWithinPage.ts';
import { useMissionStore } from '../state/missionStore.ts';
import type { MapPoint } from '../state/missionStoreTypes.ts';
import { useSimConnectStore } from '../state/simConnectStore.ts';
import { useUnsavedFlightState } from './unsavedFlightState.ts';

const TOD_INTERVAL_MS = 10_000;

const distanceLeft = (): number => {
  const { flightData: sample } = useSimConnectStore.getState();
  const { arrival } = useUnsavedFlightState.getState();
  return sample && arrival ? haversineNm(sample.latitude, sample.longitude, arrival.lat, arrival.lon) : Number.NaN;
};

/** Returns the aircraft's position if `judgeFlight` has accepted it, otherwise null. */
const missionFlightTrailPoint = (
  phase: MissionPhase,
  sample: ReceivedFlightData | null,
  { lastNormalPosition: accepted, disconnectedAt }: FlightValidation,
): MapPoint | null => {
  const isUnderWay = phase === 'IN_FLIGHT' || phase === 'APPROACHING_ARRIVAL';
  if (!isUnderWay || !sample || !accepted || sample.onGround || disconnectedAt !== null) return null;
  if (sample.simStateAtReceipt !== 1 || sample.simSessionActiveAtReceipt === false) return null;
  return accepted.lat === sample.latitude && accepted.lon === sample.longitude ? [accepted.lat, accepted.lon] : null;
};

export const addTrailPoint = (): void => {
  const { phase, flightValidation, flightTrail, addFlightTrailPoint } = useMissionStore.getState();
  const { flightData } = useSimConnectStore.getState();
  const point = isMissionTelemetryFresh(flightData, Date.now())
    ? missionFlightTrailPoint(phase, flightData, flightValidation)
    : null;
  const last = flightTrail.at(-1);
  if (point && (point[0] !== last?.[0] || point[1] !== last[1])) addFlightTrailPoint(point);
};

export const createFlightSounds = () => {
  let isNear = false;
  let hasChimed = false;
  const setNear = (near: boolean): void => {
    if (near === isNear) return;
    isNear = near;
    sendEventWithinPage(near ? 'wl:approaching-landing' : 'wl:leaving-landing');
  };
  const chime = (): void => {
    const { flightData: sample } = useSimConnectStore.getState();
    const { arrival } = useUnsavedFlightState.getState();
    if (!sample || !arrival) return;
    const { onGround, altitude: currentAltitudeFt } = sample;
    const flight = {
      onGround,
      currentAltitudeFt,
      remainingNm: distanceLeft(),
      destinationElevationFt: arrival.elevation_ft ?? 0,
    };
    if (!shouldPlayTodAlert({ ...flight, alreadyPlayed: hasChimed })) return;
    hasChimed = true;
    playSfx('/sounds/TOD/TOD_sound.mp3');
  };
  const timer = setInterval(chime, TOD_INTERVAL_MS);

  return {
    fadeMusicBeforeLanding: (): void => {
      const { activeMission, phase } = useMissionStore.getState();
      const left = distanceLeft();
      if (!activeMission) setNear(false);
      else if (phase !== 'COMPLETED' && Number.isFinite(left)) setNear(left <= MUSIC_FADE_OUT_START_NM);
    },
    end: (): void => {
      clearInterval(timer);
      setNear(false);
    },
  };
};
