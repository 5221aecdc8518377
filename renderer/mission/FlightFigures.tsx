import { useEffect, useState } from 'react';
import { formatLandingTelemetry } from '../../rules/flight/touchdownMeasures.ts';
import { redrawOnChanges } from '../attention.ts';
import { useUnsavedFlightState } from '../flight/unsavedFlightState.ts';
import { useIsRemainingDistanceUnknown } from '../flight/useFlightHint.ts';
import { useMissionAircraftCapabilities } from '../flight/useMissionAircraftCapabilities.ts';
import { remainingNm, useDistanceBetweenAirports, useShownMission } from '../flight/useShownMission.ts';
import { localizeMissionCargoLabel } from '../offers/cargoLabels.ts';
import { calcMissionTime, formatDuration } from '../offers/durationsAndLoads.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { useSimConnectStore } from '../state/simConnectStore.ts';
import { formatNumber } from '../texts/amounts.ts';
import { t } from '../texts/texts.ts';
import { FactRow } from '../widgets/FactRow.tsx';
import { requiredCategory } from './aircraftMismatch.ts';

const none = '---';
const REFRESH_MS = 10_000;

/**
 * Returns the remaining distance, read only every ten seconds of the simulator's time so that it doesn't flicker. While the
 * simulator runs faster, ten real seconds would be up to 20 miles, and the map beside this shows the present distance.
 */
const useSlowRemaining = (): number | null => {
  const arrival = useUnsavedFlightState((flight) => flight.arrival);
  const isSeen = useSimConnectStore(({ flightData }) => flightData !== null);
  const isUnknown = useIsRemainingDistanceUnknown();
  const rate = useSimConnectStore(({ flightData }) => Math.max(1, flightData?.simRate ?? 1));
  const [remaining, setRemaining] = useState<number | null>(null);
  useEffect(() => {
    if (!arrival || !isSeen || isUnknown) return;
    const read = () =>
      setRemaining((known) => remainingNm(useSimConnectStore.getState().flightData, useUnsavedFlightState.getState()) ?? known);
    return redrawOnChanges(REFRESH_MS / rate, read, [useSimConnectStore.subscribe]);
  }, [arrival, isSeen, isUnknown, rate]);
  return isUnknown ? null : remaining;
};

const useMinutesLeft = (remaining: number | null): number | null => {
  const { category, cruiseKts } = useMissionAircraftCapabilities();
  const total = useDistanceBetweenAirports();
  const mayHaveLanded = useMissionStore(({ phase }) => ['APPROACHING_ARRIVAL', 'INTER_STOP', 'COMPLETED'].includes(phase));
  const hasLanded = useSimConnectStore(({ flightData }) => mayHaveLanded && flightData?.onGround === true);
  // The speed is rounded, so that not every sample renders the figures again.
  const speed = useSimConnectStore(({ flightData }) =>
    flightData && !flightData.onGround && flightData.groundSpeed > 40 ? Math.round(flightData.groundSpeed / 5) * 5 : null,
  );
  if (hasLanded) return 0;
  if (speed && remaining !== null) return Math.round((remaining / speed) * 60);
  if (!total) return null;
  return calcMissionTime(total, category, cruiseKts);
};

const useLandingTelemetry = (): string | null => {
  const onGround = useSimConnectStore(({ flightData }) => flightData?.onGround);
  return useMissionStore(({ landingDetection: landing }) =>
    formatLandingTelemetry(landing.touchdownFpm, landing.touchdownGForce, onGround, landing.touchdownFpmPositive),
  );
};

const Altitude = () => {
  const altitude = useSimConnectStore(({ flightData }) => flightData && Math.round(flightData.altitude));
  return <FactRow name={t('mas_altitude')}>{altitude === null ? none : `${formatNumber(altitude)} ft`}</FactRow>;
};

export const FlightFigures = () => {
  const mission = useShownMission();
  const recognised = useUnsavedFlightState((flight) => flight.recognised);
  const remaining = useSlowRemaining();
  const minutes = useMinutesLeft(remaining);
  const landing = useLandingTelemetry();
  const isSmuggling = mission.missionType === 'Smuggling';
  const cargo = isSmuggling || mission.missionType === 'Cargo' ? localizeMissionCargoLabel(mission.cargoLabel) : undefined;
  return (
    <dl className="flight-figures">
      {recognised?.matched ? (
        <FactRow name={t('mas_ac_type')}>{recognised.display_name}</FactRow>
      ) : (
        <FactRow name={t('mas_ac_req')}>{requiredCategory(mission)}</FactRow>
      )}
      {cargo && <FactRow name={t('mas_item')}>📦 {cargo}</FactRow>}
      {isSmuggling && <Altitude />}
      <FactRow name={t('mas_time_rem')}>{minutes === null ? none : formatDuration(minutes)}</FactRow>
      {landing ? (
        <FactRow name={t('mas_landing_fpm')}>{landing}</FactRow>
      ) : (
        <FactRow name={t('mas_dist_rem')}>{remaining === null ? none : `${formatNumber(remaining)} NM`}</FactRow>
      )}
    </dl>
  );
};
