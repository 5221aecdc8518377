/** Chooses the aircraft for which the load and the pay of an offer are computed. */
import type { CatalogueAircraft, OwnedAircraftRow } from '../records/aircraft.ts';
import type { MissionAircraftClass, MissionType } from '../records/mission.ts';
import { canOperateAtAirport, getAircraftCategory, missionClassOfAircraft } from './missionAirportsByAircraftClass.ts';
import { isMissionDistanceAllowed } from './missionDistanceAndSearchArea.ts';
import { withGeneralMissionPolicy } from './missionDistanceRulesByAircraft.ts';
import { canCarry } from './passengerAndCargoCapacity.ts';

/** Returns every type in the catalogue that can fly the mission. */
export const missionReferenceCandidates = (
  catalogue: readonly CatalogueAircraft[],
  missionClass: MissionAircraftClass,
  missionType: MissionType,
  distanceNm: number,
  arrivalType: string,
): CatalogueAircraft[] =>
  catalogue
    .filter((row) => getAircraftCategory(row.category, row.engine_count) === missionClass)
    .map(withGeneralMissionPolicy)
    .filter(
      (row) =>
        isMissionDistanceAllowed(distanceNm, row.mission_dist_min_nm, row.range_nm) &&
        canOperateAtAirport(row.allowed_airport_types, arrivalType) &&
        canCarry(row, missionType) &&
        (missionType !== 'VIP' || row.vip_eligible === 1),
    );

/** Picks an entry by the offer's id, so that the same offer always gets the same entry. */
const pickByMissionId = <Entry>(entries: readonly Entry[], missionId: string): Entry | undefined => {
  let sum = 0;
  for (let unit = 0; unit < missionId.length; unit += 1) sum += missionId.charCodeAt(unit);
  return entries[sum % entries.length];
};

type Owned = Pick<OwnedAircraftRow, 'id' | 'aircraft_id' | 'type'>;

/**
 * Returns the aircraft for which the offer's load and pay are computed, wherever this aircraft is parked. `fleet` and
 * `availableAircraft` hold only aircraft whose types are in `references`.
 */
export const selectMissionAircraft = <Aircraft extends Owned>(
  fleet: readonly Aircraft[],
  availableAircraft: readonly Aircraft[],
  references: readonly CatalogueAircraft[],
  assignedAircraftId: number | null,
  missionClass: MissionAircraftClass,
  missionId: string,
): Aircraft | null => {
  const isOfClass = (aircraft: Aircraft) => missionClassOfAircraft(aircraft, references) === missionClass;
  const assigned = fleet.find(({ id }) => id === assignedAircraftId);
  return assigned && isOfClass(assigned) ? assigned : (pickByMissionId(availableAircraft.filter(isOfClass), missionId) ?? null);
};

/** Returns the type of the chosen aircraft. If no aircraft was chosen, returns one of the types in `references`. */
export const pickAircraftTypeForOffer = (
  references: readonly CatalogueAircraft[],
  chosen: Owned | null,
  missionId: string,
): CatalogueAircraft | undefined =>
  chosen ? references.find(({ aircraft_id }) => aircraft_id === chosen.aircraft_id) : pickByMissionId(references, missionId);

/** Returns the short names of the company's aircraft types that can fly the offer. */
export const getEligibleShortNames = (
  distanceNm: number | null,
  missionClass: MissionAircraftClass,
  missionType: MissionType,
  catalogue: readonly CatalogueAircraft[],
  ownedAircraftIds: ReadonlySet<string>,
): string[] =>
  distanceNm === null
    ? []
    : catalogue
        .filter(
          (row) => ownedAircraftIds.has(row.aircraft_id) && getAircraftCategory(row.category, row.engine_count) === missionClass,
        )
        .map(withGeneralMissionPolicy)
        .filter(
          (row) => isMissionDistanceAllowed(distanceNm, row.mission_dist_min_nm, row.range_nm) && canCarry(row, missionType),
        )
        .flatMap(({ short_name }) => short_name || []);
