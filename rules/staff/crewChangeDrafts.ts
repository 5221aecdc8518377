/**
 * Decides who sits in which aircraft. Adds the player's drafted changes to the crews that the server has accepted, and finds
 * changes that a running mission forbids.
 */
import type { CatalogueAircraft } from '../records/aircraft.ts';
import type { ActiveMission, MissionPhase } from '../records/mission.ts';
import type { CockpitSeat, HiredEmployee } from '../records/staff.ts';
import { findPilotInSeat, isAircraftCrewLocked, isEmployeeCrewLocked } from './aircraftAndCrewAvailability.ts';
import { canPilotFly } from './licenceRatings.ts';

/** A `hired_id` in each seat, or null for an empty one. */
export interface Crew {
  readonly captainHiredId: number | null;
  readonly copilotHiredId: number | null;
}

/** Crews by the local id of their aircraft. An aircraft that is missing here keeps its crew. */
export type Crews = ReadonlyMap<number, Crew>;
/**
 * The player's crew changes that the server hasn't accepted yet, by the local id of the aircraft. A seat that is absent keeps its
 * pilot.
 */
export type CrewDraft = ReadonlyMap<number, Partial<Crew>>;

export const crewSeatKeys: Readonly<Record<CockpitSeat, keyof Crew>> = { CAPTAIN: 'captainHiredId', COPILOT: 'copilotHiredId' };

type Pilot = Pick<HiredEmployee, 'hired_id' | 'role' | 'assigned_aircraft_id' | 'pilot_slot'>;

const confirmedCrew = (employees: readonly Pilot[], aircraftId: number): Crew => ({
  captainHiredId: findPilotInSeat(employees, aircraftId, 'CAPTAIN')?.hired_id ?? null,
  copilotHiredId: findPilotInSeat(employees, aircraftId, 'COPILOT')?.hired_id ?? null,
});

export const getCrewInDraft = (draft: CrewDraft, employees: readonly Pilot[], aircraftId: number): Crew => ({
  ...confirmedCrew(employees, aircraftId),
  ...draft.get(aircraftId),
});

/** Returns the aircraft in which the pilot sits according to the draft. */
export const findPilotAircraftInDraft = (
  draft: CrewDraft,
  { hired_id, assigned_aircraft_id: id, pilot_slot }: Pilot,
): number | null => {
  const [seated] = [...draft].find(([, crew]) => Object.values(crew).includes(hired_id)) ?? [];
  if (seated !== undefined) return seated;
  const isReplaced = id !== null && pilot_slot !== null && draft.get(id)?.[crewSeatKeys[pilot_slot]] !== undefined;
  return isReplaced ? null : id;
};

export const getAllCrewsInDraft = (draft: CrewDraft, employees: readonly Pilot[]): Crews =>
  new Map([...draft.keys()].map((id) => [id, getCrewInDraft(draft, employees, id)]));

export const isSameCrew = (one: Crew, other: Crew): boolean =>
  one.captainHiredId === other.captainHiredId && one.copilotHiredId === other.copilotHiredId;

export const changedCrews = (crews: Crews, employees: readonly Pilot[]): Crews =>
  new Map([...crews].filter(([id, crew]) => !isSameCrew(crew, confirmedCrew(employees, id))));

/** Puts a pilot into a seat, and removes them from any other seat. A `hiredId` of null empties the seat. */
export const putPilotInSeat = (
  draft: CrewDraft,
  employees: readonly Pilot[],
  fleet: readonly { readonly id: number }[],
  { aircraftId, slot, hiredId }: { readonly aircraftId: number; readonly slot: CockpitSeat; readonly hiredId: number | null },
): CrewDraft => {
  const next = new Map(draft);
  for (const { id } of fleet) {
    const crew = getCrewInDraft(draft, employees, id);
    for (const seat of Object.values(crewSeatKeys)) {
      if (hiredId !== null && crew[seat] === hiredId) next.set(id, { ...next.get(id), [seat]: null });
    }
  }
  return next.set(aircraftId, { ...next.get(aircraftId), [crewSeatKeys[slot]]: hiredId });
};

type RatedType = Pick<CatalogueAircraft, 'aircraft_id' | 'category' | 'engine_count' | 'size'>;

/** Whether the pilot's rating is high enough for the aircraft's type. False for a type that isn't in the catalogue. */
export const canPilotFlyOwnedAircraft = (
  rating: string | null | undefined,
  aircraftId: string,
  catalogue: readonly RatedType[],
): boolean => {
  const type = catalogue.find(({ aircraft_id }) => aircraft_id === aircraftId);
  return type !== undefined && canPilotFly(rating, type.category, type.engine_count, type.size);
};

/**
 * Returns the pilots who can take the seat. The pilot who already sits there is among them, even if their rating is now too low.
 */
export const pilotSlotCandidates = <Candidate extends Pick<HiredEmployee, 'hired_id' | 'current_rating'>>(
  pilots: readonly Candidate[],
  holderId: number | null,
  aircraftId: string,
  catalogue: readonly RatedType[],
): Candidate[] =>
  pilots.filter(
    ({ hired_id, current_rating }) => hired_id === holderId || canPilotFlyOwnedAircraft(current_rating, aircraftId, catalogue),
  );

export interface CrewCommitRequest {
  readonly entries: Crews;
  /**
   * The aircraft that the player wants to fly as captain, or null for none. If it is absent, the player's seat doesn't change.
   */
  readonly playerAircraftId?: number | null;
}

interface CrewContext {
  readonly employees: readonly Pilot[];
  readonly mission: Pick<ActiveMission, 'selectedAircraftId' | 'isCheckRide' | 'crewSnapshot'> | null;
  readonly phase: MissionPhase;
  /** The aircraft in which the player now has the captain's seat. */
  readonly assignedAircraftId: number | null;
}

/** Removes from the request any employee in the captain's seat of the player's own aircraft, because the player sits there. */
export const reservePlayerSeat = (request: CrewCommitRequest, assignedAircraftId: number | null): CrewCommitRequest => {
  const own = request.playerAircraftId === undefined ? assignedAircraftId : request.playerAircraftId;
  const crew = own === null ? undefined : request.entries.get(own);
  if (own === null || !crew) return request;
  return { ...request, entries: new Map(request.entries).set(own, { ...crew, captainHiredId: null }) };
};

export const touchesLockedCrew = (request: CrewCommitRequest, context: CrewContext): boolean => {
  const { employees, mission, phase, assignedAircraftId } = context;
  const { entries, playerAircraftId } = request;
  const isLocked = (aircraftId: number | null) => aircraftId !== null && isAircraftCrewLocked(aircraftId, mission, phase);

  const frozen = phase !== 'COMPLETED' && mission?.crewSnapshot?.locked ? mission.crewSnapshot : null;
  const aboard = [frozen?.captainHiredId, frozen?.copilotHiredId].filter((id) => typeof id === 'number');
  const breaksFrozenCrew = ([id, crew]: readonly [number, Crew]): boolean => {
    if (!frozen) return false;
    if (id === frozen.aircraftLocalId) return !isSameCrew(crew, frozen);
    return aboard.some((hiredId) => hiredId === crew.captainHiredId || hiredId === crew.copilotHiredId);
  };
  const movesLocked = ([id, { captainHiredId, copilotHiredId }]: readonly [number, Crew]): boolean =>
    isLocked(id) ||
    employees.some(
      (employee) =>
        (employee.hired_id === captainHiredId || employee.hired_id === copilotHiredId) &&
        isEmployeeCrewLocked(employee, mission, phase),
    );
  return (
    [...entries].some(breaksFrozenCrew) ||
    [...changedCrews(entries, employees)].some(movesLocked) ||
    (playerAircraftId !== undefined &&
      playerAircraftId !== assignedAircraftId &&
      (isLocked(assignedAircraftId) || isLocked(playerAircraftId)))
  );
};
