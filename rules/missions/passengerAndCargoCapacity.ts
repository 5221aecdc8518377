/** Tells what an aircraft type can carry, and which missions need seats or a cargo hold. */
import type { CatalogueAircraft } from '../records/aircraft.ts';
import type { MissionType } from '../records/mission.ts';

type Cabin = Pick<CatalogueAircraft, 'pax_capable' | 'max_pax'>;
type Hold = Pick<CatalogueAircraft, 'cargo_capable' | 'cargo_capacity_kg'>;

export const hasPassengerCapacity = (type: Cabin): boolean => Boolean(type.pax_capable) && (type.max_pax ?? 0) > 0;
export const hasCargoCapacity = (type: Hold): boolean => Boolean(type.cargo_capable) && (type.cargo_capacity_kg ?? 0) > 0;

/** The mission types that need seats. Training flights are among them, although they earn no fare. */
export const passengerMissionTypes: readonly MissionType[] = ['PAX', 'VIP', 'MEDEVAC', 'Charter', 'Training'];
export const cargoMissionTypes: readonly MissionType[] = ['Cargo', 'Smuggling'];

export const canCarry = (type: Cabin & Hold, missionType: MissionType): boolean =>
  (!passengerMissionTypes.includes(missionType) || hasPassengerCapacity(type)) &&
  (!cargoMissionTypes.includes(missionType) || hasCargoCapacity(type));
