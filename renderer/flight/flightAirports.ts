/** Looks up what the mission names only by codes: its airports and its aircraft. */
import { getCheckRideEligibleShortNames, isCheckRideAircraftEligible } from '../../rules/fleet/checkRide.ts';
import { haversineNm } from '../../rules/flight/greatCircle.ts';
import { type AircraftMismatch, aircraftSpecMismatchReason } from '../../rules/missions/aircraftFit.ts';
import { cargoTypes, passengerTypes } from '../../rules/missions/capacity.ts';
import { missionPassengerCount, resolveMissionAircraftCategory } from '../../rules/missions/reward.ts';
import type { ActiveMission } from '../../rules/records/mission.ts';
import { loadAirports, loadCatalogue, useAirports, useCatalogue } from '../offers/referenceData.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { followAircraft, useAircraftRecognition } from './aircraftRecognition.ts';
import { type FlightScreen, useFlightScreen } from './flightScreen.ts';
import type { Reaction } from './reactions.ts';
import { useSimConnectStore } from './simConnectStore.ts';

const RETRY_MS = 5000;

const requiredLoad = ({ isCompetitive, competitiveRequiredPax, competitiveRequiredCargoKg, ...mission }: ActiveMission) => {
  if (isCompetitive) return { requiredCargoKg: competitiveRequiredCargoKg ?? 0, requiredPax: competitiveRequiredPax ?? 0 };
  const { cargoCapKg, maxPax, loadFactor = 0.85 } = mission;
  const requiredCargoKg = cargoCapKg ? Math.max(1, Math.round(cargoCapKg * loadFactor)) : Math.round(loadFactor * 400);
  return { requiredCargoKg, requiredPax: missionPassengerCount(maxPax, loadFactor) };
};

/** Why the aircraft in the simulator can't fly the mission. */
export const findAircraftMismatch = (mission: ActiveMission, screen: FlightScreen): AircraftMismatch | null => {
  const { departure, arrival, flownType, requiredType } = screen;
  return aircraftSpecMismatchReason(flownType, requiredType, {
    isGeneralMission: !mission.isCompetitive && !mission.isCheckRide,
    cargoMission: cargoTypes.includes(mission.missionType),
    paxMission: passengerTypes.includes(mission.missionType),
    ...requiredLoad(mission),
    distanceNm: departure && arrival && Math.round(haversineNm(departure.lat, departure.lon, arrival.lat, arrival.lon)),
  });
};

const isMismatch = (mission: ActiveMission, screen: FlightScreen): boolean => {
  if (!useSimConnectStore.getState().simConnected || !screen.recognised) return false;
  if (!mission.isCheckRide) return !screen.recognised.matched || findAircraftMismatch(mission, screen) !== null;
  const types = useCatalogue.getState().types ?? [];
  const eligible = getCheckRideEligibleShortNames(
    types,
    resolveMissionAircraftCategory(mission),
    mission.checkRideRatingIndex ?? 0,
  );
  return !isCheckRideAircraftEligible(screen.flownType?.short_name, eligible);
};

const findType = (aircraftId: string | undefined) =>
  useCatalogue.getState().types?.find(({ aircraft_id }) => aircraft_id === aircraftId) ?? null;

export const flightAirportReactions: readonly Reaction[] = [
  {
    watch: () => {
      const { departure, arrival } = useMissionStore.getState().activeMission ?? {};
      return [departure, arrival];
    },
    run: () => {
      const { activeMission } = useMissionStore.getState();
      if (!activeMission) return undefined;
      const codes = [activeMission.departure, activeMission.arrival];
      const load = () => {
        void loadAirports(codes);
        void loadCatalogue();
      };
      load();
      followAircraft();
      // Without them the flight would never begin.
      const timer = setInterval(() => {
        const known = useAirports.getState();
        if (codes.every((code) => known[code] !== undefined) && useCatalogue.getState().types) clearInterval(timer);
        else load();
      }, RETRY_MS);
      return () => clearInterval(timer);
    },
  },
  {
    watch: () => [
      useMissionStore.getState().activeMission,
      useAirports.getState(),
      useCatalogue.getState(),
      useAircraftRecognition.getState(),
      usePlayerStore.getState().aircraft,
      useSimConnectStore.getState().simConnected,
    ],
    run: () => {
      const { activeMission: mission } = useMissionStore.getState();
      // The last one stays in view while its failure is told.
      if (!mission) return;
      const airports = useAirports.getState();
      const { result: recognised } = useAircraftRecognition.getState();
      const assigned = usePlayerStore.getState().aircraft.find(({ id }) => id === mission.selectedAircraftId);
      useFlightScreen.setState({
        departure: airports[mission.departure] ?? null,
        arrival: airports[mission.arrival] ?? null,
        recognised,
        flownType: findType(recognised?.aircraft_id),
        requiredType: mission.isCheckRide ? null : findType(assigned?.aircraft_id),
      });
      useFlightScreen.setState((screen) => ({ isAircraftMismatch: isMismatch(mission, screen) }));
    },
  },
];

/** What the reactions follow besides the stores of the flight. */
export const flightReferenceStores = [useAirports, useCatalogue, useAircraftRecognition];
