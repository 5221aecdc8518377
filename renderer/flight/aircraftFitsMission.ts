/** Checks whether the aircraft in the simulator can fly the mission. */
import { getCheckRideEligibleShortNames, isCheckRideAircraftEligible } from '../../rules/fleet/checkRide.ts';
import { type AircraftMismatch, aircraftSpecMismatchReason } from '../../rules/missions/aircraftFit.ts';
import {
  missionCargoKg,
  missionPassengerCount,
  resolveMissionAircraftCategory,
} from '../../rules/missions/baseRewardByAircraftCategory.ts';
import { resolveMissionRequiredLoad } from '../../rules/missions/missionFromClaimedContract.ts';
import { cargoMissionTypes, passengerMissionTypes } from '../../rules/missions/passengerAndCargoCapacity.ts';
import type { CatalogueAircraft } from '../../rules/records/aircraft.ts';
import type { ActiveMission } from '../../rules/records/mission.ts';
import { isRecognitionPending } from '../state/recogniseSimulatorAircraft.ts';
import { useAircraftCatalogue } from '../state/referenceData.ts';
import { useSimConnectStore } from '../state/simConnectStore.ts';
import { distanceBetweenAirportsNm, type UnsavedFlightState } from './unsavedFlightState.ts';

const requiredLoad = (mission: ActiveMission) => {
  const { cargoCapKg, maxPax, loadFactor = 0.85 } = mission;
  const ordinary = { cargoKg: missionCargoKg(cargoCapKg, loadFactor), pax: missionPassengerCount(maxPax, loadFactor) };
  const { cargoKg, pax } = resolveMissionRequiredLoad(mission, ordinary);
  return { requiredCargoKg: cargoKg, requiredPax: pax };
};

/** Returns why the aircraft in the simulator can't fly the mission, or null when it can. */
export const findAircraftMismatch = (mission: ActiveMission, flight: UnsavedFlightState): AircraftMismatch | null => {
  const { flownType, requiredType } = flight;
  // The server sets the distance of a competitive contract, so the minimum distance of the aircraft type doesn't apply to it.
  const judged = (type: CatalogueAircraft | null) => (type && mission.isCompetitive ? { ...type, mission_dist_min_nm: 0 } : type);
  return aircraftSpecMismatchReason(judged(flownType), judged(requiredType), {
    isGeneralMission: !mission.isCompetitive && !mission.isCheckRide,
    cargoMission: cargoMissionTypes.includes(mission.missionType),
    paxMission: passengerMissionTypes.includes(mission.missionType),
    ...requiredLoad(mission),
    distanceNm: distanceBetweenAirportsNm(flight),
  });
};

export const isAircraftMismatch = (mission: ActiveMission, flight: UnsavedFlightState): boolean => {
  if (!useSimConnectStore.getState().simConnected || !flight.recognised) return false;
  if (!mission.isCheckRide) return !flight.recognised.matched || findAircraftMismatch(mission, flight) !== null;
  const types = useAircraftCatalogue.getState().types ?? [];
  const eligible = getCheckRideEligibleShortNames(
    types,
    resolveMissionAircraftCategory(mission),
    mission.checkRideRatingIndex ?? 0,
  );
  return !isCheckRideAircraftEligible(flight.flownType?.short_name, eligible);
};

/**
 * True while the game can't tell whether the aircraft fits the mission, because it is still recognising the aircraft or loading
 * the catalogue.
 */
export const isAircraftCheckPending = ({ recognised }: UnsavedFlightState): boolean =>
  isRecognitionPending() || (recognised?.matched === true && !useAircraftCatalogue.getState().types);
