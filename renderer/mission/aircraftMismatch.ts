/** Writes the warning that the aircraft in the simulator can't fly the player's mission. */
import { missionAircraftLimits } from '../../rules/missions/aircraftFit.ts';
import { resolveMissionAircraftCategory } from '../../rules/missions/baseRewardByAircraftCategory.ts';
import { missionMaxDistanceNm } from '../../rules/missions/missionDistanceAndSearchArea.ts';
import type { CatalogueAircraft } from '../../rules/records/aircraft.ts';
import type { ActiveMission } from '../../rules/records/mission.ts';
import { findAircraftMismatch } from '../flight/aircraftFitsMission.ts';
import { distanceBetweenAirportsNm, type UnsavedFlightState } from '../flight/unsavedFlightState.ts';
import { formatNumber } from '../texts/amounts.ts';
import { fill, t } from '../texts/texts.ts';

/**
 * Returns the category of aircraft that the mission requires. The last check ride requires a heavy airliner, although its mission
 * only names the category "Airliner".
 */
export const requiredCategory = (mission: ActiveMission, type: CatalogueAircraft | null = null): string =>
  mission.checkRideRatingIndex === 4 ? 'Heavy' : (type?.category ?? resolveMissionAircraftCategory(mission));

export const aircraftSpecMismatchMessage = (mission: ActiveMission, flight: UnsavedFlightState): string => {
  const { recognised, flownType, requiredType } = flight;
  const reason = mission.isCheckRide ? 'category' : findAircraftMismatch(mission, flight);
  const warn = (text: string) => `⚠\uFE0F ${text}`;
  if (reason === 'cargo' || reason === 'pax') return warn(t('cmp_reason_capacity'));
  if (reason === 'range') {
    const distanceNm = distanceBetweenAirportsNm(flight);
    const rangeNm = flownType && requiredType && missionAircraftLimits(flownType, requiredType).range_nm;
    const maxNm = missionMaxDistanceNm(rangeNm ?? 0);
    if (!distanceNm || !rangeNm || distanceNm <= maxNm) return warn(t('cmp_reason_range'));
    return warn(fill(t('miss_err_range'), { dist: formatNumber(Math.round(distanceNm)), max: formatNumber(Math.round(maxNm)) }));
  }
  const [cat, req] = [recognised?.category || '?', requiredCategory(mission, requiredType)];
  return cat === req ? warn(t('cmp_reason_class')) : fill(t('mas_ac_mismatch'), { cat, req });
};
