import { expect, test } from 'vitest';
import type { CrewSnapshot, MissionPhase } from '../records/mission.ts';
import type { CockpitSeat, PilotLicenceRating } from '../records/staff.ts';
import {
  type Crew,
  type CrewCommitRequest,
  changedCrews,
  findPilotAircraftInDraft,
  getAllCrewsInDraft,
  pilotSlotCandidates,
  putPilotInSeat,
  reservePlayerSeat,
  touchesLockedCrew,
} from './crewChangeDrafts.ts';

const pilot = (hired_id: number, assigned_aircraft_id: number | null = null, pilot_slot: CockpitSeat | null = null) => ({
  hired_id,
  role: 'PILOT' as const,
  assigned_aircraft_id,
  pilot_slot,
});
const crew = (captainHiredId: number | null, copilotHiredId: number | null = null): Crew => ({ captainHiredId, copilotHiredId });

const staff = [pilot(1, 7, 'CAPTAIN'), pilot(2, 7, 'COPILOT'), pilot(3, 8, 'CAPTAIN'), pilot(4)];
const fleet = [{ id: 7 }, { id: 8 }, { id: 9 }];

test('a pilot who moves to a seat in another aircraft leaves the old seat empty', () => {
  const draft = putPilotInSeat(new Map(), staff, fleet, { aircraftId: 8, slot: 'COPILOT', hiredId: 1 });
  expect([...getAllCrewsInDraft(draft, staff)]).toEqual([
    [7, crew(null, 2)],
    [8, crew(3, 1)],
  ]);
  expect(staff.map((each) => findPilotAircraftInDraft(draft, each))).toEqual([8, 7, 8, null]);
  const alone = putPilotInSeat(draft, staff, fleet, { aircraftId: 7, slot: 'COPILOT', hiredId: null });
  expect(findPilotAircraftInDraft(alone, pilot(2, 7, 'COPILOT'))).toBe(null);
  const back = putPilotInSeat(draft, staff, fleet, { aircraftId: 7, slot: 'CAPTAIN', hiredId: 1 });
  expect([...changedCrews(getAllCrewsInDraft(back, staff), staff)]).toEqual([]);
});

test("a pilot whose rating is too low for an aircraft can keep a seat there, but can't get a new one", () => {
  const rated = (hired_id: number, current_rating: PilotLicenceRating) => ({ hired_id, current_rating });
  const pilots = [rated(1, 'Single'), rated(2, 'Jet'), rated(3, 'Single')];
  const jet = { aircraft_id: 'J', category: 'Jet', engine_count: 2, size: 'small' } as const;
  const turboprop = { aircraft_id: 'T', category: 'Turboprop', engine_count: null, size: 'small' } as const;
  const offered = (holder: number | null, type: string) =>
    pilotSlotCandidates(pilots, holder, type, [jet, turboprop]).map(({ hired_id }) => hired_id);
  expect(offered(1, 'J')).toEqual([1, 2]);
  expect(offered(null, 'T')).toEqual([]);
  expect(offered(3, 'unknown')).toEqual([3]);
});

test('the player and an employee never share the captain’s seat', () => {
  const entries = new Map([[7, crew(1, 2)]]);
  expect(reservePlayerSeat({ entries }, 7).entries.get(7)).toEqual(crew(null, 2));
  expect(reservePlayerSeat({ entries, playerAircraftId: null }, 7).entries.get(7)).toEqual(crew(1, 2));
});

const snapshot: CrewSnapshot = {
  version: 1,
  state: 'CONFIRMED',
  locked: true,
  aircraftLocalId: 7,
  aircraftInstanceId: null,
  ...crew(1, 2),
  captainInstanceId: null,
  copilotInstanceId: null,
};
const request = (aircraftId: number, wanted: Crew): CrewCommitRequest => ({ entries: new Map([[aircraftId, wanted]]) });

test.each<[string, CrewCommitRequest, MissionPhase, boolean]>([
  ["another captain for the mission's aircraft", request(7, crew(4, 2)), 'IDLE', true],
  ["the same crew for the mission's aircraft", request(7, crew(1, 2)), 'IN_FLIGHT', false],
  ["the mission's first officer moves to another aircraft", request(8, crew(3, 2)), 'IN_FLIGHT', true],
  ['a change among other pilots', request(8, crew(4)), 'IN_FLIGHT', false],
  ["the player leaves the mission's aircraft", { entries: new Map(), playerAircraftId: null }, 'IN_FLIGHT', true],
  ['the player leaves the aircraft after the mission', { entries: new Map(), playerAircraftId: null }, 'COMPLETED', false],
])('a crew change is refused only if it affects the crew of the mission under way: %s', (_, wish, phase, isHeld) => {
  const mission = { selectedAircraftId: 7, crewSnapshot: snapshot };
  expect(touchesLockedCrew(wish, { employees: staff, mission, phase, assignedAircraftId: 7 })).toBe(isHeld);
});
