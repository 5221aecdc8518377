import { expect, test } from 'vitest';
import { exampleCrewFlight } from '../../gameServer/testFlightRequests.ts';
import { aiSearchContext, readAiSearch, writeAiSearch } from '../mirror/missionSearchStateOfCrew.ts';
import { createSaveWithSimulatedPage } from '../shell/testSaveWithSimulatedPage.ts';
import { assertAiSearchMutation, waitAiSearch } from './checkFoundMissionOrPauseSearch.ts';

const createSearch = () => {
  const { gameState: db } = createSaveWithSimulatedPage();
  db.exec(
    "INSERT INTO owned_aircraft (id, aircraft_id, ai_status, status, parked_icao) VALUES (1, 'SP001', 'IDLE', '대기중', 'RKSI')",
  );
  const plan = { version: 1, id: 's', origin: 'RKSI', phase: 'candidate', rolls: {}, retryAfterAt: null } as const;
  writeAiSearch(db, 1, { ...plan, context: aiSearchContext(db, 1), candidate: exampleCrewFlight });
  return db;
};
const { departure, ...rest } = exampleCrewFlight;

test.each<[string, string, string | null, string, object?]>([
  ["found by the crew's search", 'passes', 's', ''],
  ['without a search id', 'AI_SEARCH_STALE', null, ''],
  ['from an earlier search', 'AI_SEARCH_STALE', 'before', ''],
  ['with its fields in another order', 'AI_SEARCH_STALE', 's', '', { ...rest, departure }],
  ['found before the company got another hub', 'AI_SEARCH_STALE', 's', "INSERT INTO hubs (icao) VALUES ('RKPC')"],
  [
    'for an aircraft that is to return to the hub',
    'AI_SEARCH_INELIGIBLE',
    's',
    'UPDATE owned_aircraft SET hub_move_reserved = 1',
  ],
  ['for an aircraft without a search', 'passes', null, 'UPDATE owned_aircraft SET ai_search_json = NULL'],
  ['from a search that has ended', 'AI_SEARCH_STALE', 's', 'UPDATE owned_aircraft SET ai_search_json = NULL'],
])(
  'if a hired crew has searched for a mission, it can start only the mission that it has found (mission: %s, result: %s)',
  (_what, outcome, searchId, change, candidate = exampleCrewFlight) => {
    const db = createSearch();
    db.exec(change);
    const check = () => assertAiSearchMutation(db, 1, searchId, candidate as typeof exampleCrewFlight);
    if (outcome === 'passes') expect(check).not.toThrow();
    else expect(check).toThrow(outcome);
  },
);

test("when the server refuses a crew's mission, the crew's search for missions pauses for five minutes", () => {
  const db = createSearch();
  waitAiSearch(db, 1, 1000);
  expect(readAiSearch(db, 1)).toMatchObject({ id: 's', phase: 'waiting', retryAfterAt: 301_000 });
});
