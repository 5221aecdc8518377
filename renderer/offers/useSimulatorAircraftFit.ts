/** The aircraft in the simulator, and whether the offer could be flown in it. */
import { useEffect } from 'react';
import { getCheckRideEligibleShortNames, isCheckRideAircraftEligible } from '../../rules/fleet/checkRide.ts';
import { aircraftSpecMismatchReason } from '../../rules/missions/aircraftFit.ts';
import { getAircraftCategory } from '../../rules/missions/missionAirportsByAircraftClass.ts';
import { cargoMissionTypes, passengerMissionTypes } from '../../rules/missions/passengerAndCargoCapacity.ts';
import type { CatalogueAircraft } from '../../rules/records/aircraft.ts';
import type { MissionOffer } from '../../rules/records/mission.ts';
import { ensureListeners } from '../flight/simConnectListeners.ts';
import { aircraftRecognitionMessage } from '../looks/aircraftNames.ts';
import { followSimulatorAircraft, useRecognisedSimulatorAircraft } from '../state/recogniseSimulatorAircraft.ts';
import { useAircraftCatalogue, useAircraftTypes } from '../state/referenceData.ts';
import { useSimConnectStore } from '../state/simConnectStore.ts';
import { t } from '../texts/texts.ts';
import type { OfferDetails } from './computeOfferDetails.ts';

export interface SimulatorAircraftFit {
  /** The aircraft's name, or why it wasn't recognised. Null while no simulator is connected. */
  readonly text: string | null;
  /** Whether the aircraft can fly the offer. Null while that isn't known. */
  readonly isFit: boolean | null;
}

export const useSimulatorAircraftType = (): CatalogueAircraft | null => {
  const id = useRecognisedSimulatorAircraft(({ result }) => result?.aircraft_id);
  return useAircraftCatalogue(({ types }) => types?.find(({ aircraft_id }) => aircraft_id === id) ?? null);
};

export const canTypeFlyOffer = (
  offer: MissionOffer,
  type: CatalogueAircraft,
  { missionClass, assigned, suitable, needs }: OfferDetails,
  catalogue: readonly CatalogueAircraft[],
): boolean => {
  const { missionType, isCheckRide, checkRideRatingIndex = 0 } = offer;
  if (isCheckRide) {
    const eligible = getCheckRideEligibleShortNames(catalogue, missionClass, checkRideRatingIndex);
    return isCheckRideAircraftEligible(type.short_name, eligible);
  }
  // The simulator's aircraft is compared with the first of these types that belongs to the mission's class.
  const required = [assigned, suitable, type].find(
    (one) => one && getAircraftCategory(one.category, one.engine_count) === missionClass,
  );
  const demand = {
    isGeneralMission: true,
    ...needs,
    cargoMission: cargoMissionTypes.includes(missionType),
    paxMission: passengerMissionTypes.includes(missionType),
  };
  return required !== undefined && aircraftSpecMismatchReason(type, required, demand) === null;
};

export const useSimulatorAircraftFit = (offer: MissionOffer, details: OfferDetails | null): SimulatorAircraftFit => {
  const simConnected = useSimConnectStore((simulator) => simulator.simConnected);
  const result = useRecognisedSimulatorAircraft((recognition) => recognition.result);
  const type = useSimulatorAircraftType();
  const catalogue = useAircraftTypes();
  useEffect(ensureListeners, []);
  useEffect(followSimulatorAircraft, []);
  if (!simConnected) return { text: null, isFit: null };
  const isFit = result && details && (result.matched ? type !== null && canTypeFlyOffer(offer, type, details, catalogue) : false);
  return { text: result?.matched ? result.display_name : t(aircraftRecognitionMessage(result)), isFit };
};
