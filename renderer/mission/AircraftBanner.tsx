import { type AircraftMismatch, missionAircraftLimits } from '../../rules/missions/aircraftFit.ts';
import { missionMaxDistanceNm } from '../../rules/missions/distance.ts';
import { resolveMissionAircraftCategory } from '../../rules/missions/reward.ts';
import { findAircraftMismatch } from '../flight/aircraftCheck.ts';
import { useFlightScreen } from '../flight/flightScreen.ts';
import { totalDistanceNm, useShownMission } from '../flight/useShownMission.ts';
import { aircraftRecognitionMessage } from '../looks/aircraftNames.ts';
import { useSimConnectStore } from '../state/simConnectStore.ts';
import { grouped } from '../texts/amounts.ts';
import { fill, t } from '../texts/texts.ts';

interface Mismatch {
  readonly currentCategory: string;
  readonly requiredCategory: string;
  readonly distanceNm: number | null;
  readonly rangeNm: number | null | undefined;
}

const aircraftSpecMismatchMessage = (reason: AircraftMismatch | null, mismatch: Mismatch): string => {
  const { currentCategory, requiredCategory, distanceNm, rangeNm } = mismatch;
  const warn = (text: string) => `⚠\uFE0F ${text}`;
  if (reason === 'cargo' || reason === 'pax') return warn(t('cmp_reason_capacity'));
  if (reason === 'range') {
    const maxNm = missionMaxDistanceNm(rangeNm ?? 0);
    if (!distanceNm || !rangeNm || distanceNm <= maxNm) return warn(t('cmp_reason_range'));
    return warn(fill(t('miss_err_range'), { dist: grouped(Math.round(distanceNm)), max: grouped(Math.round(maxNm)) }));
  }
  if (reason === 'category' && currentCategory === requiredCategory) return warn(t('cmp_reason_class'));
  return fill(t('mas_ac_mismatch'), { cat: currentCategory || '?', req: requiredCategory });
};

/** Whether the aircraft in the simulator can fly the mission. Nothing while none is known. */
export const AircraftBanner = () => {
  const mission = useShownMission();
  const screen = useFlightScreen();
  const isConnected = useSimConnectStore(({ simConnected }) => simConnected === true);
  const { recognised, flownType, requiredType, isAircraftMismatch } = screen;
  if (!isConnected || !recognised) return null;
  if (!isAircraftMismatch) {
    return <p className="aircraft-banner success">{fill(t('mas_ac_match'), { name: recognised.display_name })}</p>;
  }
  const message = recognised.matched
    ? aircraftSpecMismatchMessage(mission.isCheckRide ? null : findAircraftMismatch(mission, screen), {
        currentCategory: recognised.category,
        requiredCategory: resolveMissionAircraftCategory(mission),
        distanceNm: totalDistanceNm(screen),
        rangeNm: flownType && requiredType && missionAircraftLimits(flownType, requiredType).range_nm,
      })
    : t(aircraftRecognitionMessage(recognised));
  return (
    <p className="aircraft-banner warning" role="status">
      {message}
    </p>
  );
};
