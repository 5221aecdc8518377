/*
 * Walks between the staff screen and the map, and checks which target the map gets and what the
 * staff screen restores afterwards. Each test begins with `openStaff`, which puts one parked
 * aircraft into the player store and changes to the staff tab. The tests then set missions in the
 * stores, because these decide whether the aircraft counts as flying. Fake timers must be on
 * before that, since tab changes are completed by moving the clock by hand.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import type { StaffScreenState } from './tabsAndSubScreens.ts';
import { castPartialObject, loadPage } from './testStoresFilledFromSave.ts';

const view: StaffScreenState = { selectedEmployeeId: 'PLT001', roleFilter: 'PILOT', sortBy: 'grade', sortDir: 'desc' };

beforeEach(() => void vi.useFakeTimers());

/** Opens the staff screen of a company that owns aircraft 7. */
const openStaff = async () => {
  const page = await loadPage(null);
  const { useTabs, ...tabs } = await import('./tabsAndSubScreens.ts');
  const map = await import('./placeToShowOnMap.ts');
  const aircraft = castPartialObject<ReturnType<typeof page.usePlayerStore.getState>['aircraft'][number]>({
    id: 7,
    parked_icao: 'RKPU',
  });
  page.usePlayerStore.setState({ aircraft: [aircraft], hubIcaos: ['RKPU'] });
  // Takes one step and lets 80 ms pass before it reads the tabs. Without the wait the old tab
  // could still be leaving, and `showPilotOnMap` does nothing while `isLeaving` is set.
  const walk = (step: () => void) => {
    step();
    vi.advanceTimersByTime(80);
    return useTabs.getState();
  };
  walk(() => tabs.changeTab('staff'));
  return { ...page, ...tabs, ...map, walk, aircraft };
};

// Each row gives what is merged into the player store, the active mission, and the expected
// target. In the third row aircraft 7 is the mission's own, so `placeOf` returns an empty target
// and both fields stay null, though the map still opens.
test.each([
  ["at the airport where the pilot's aircraft is parked", {}, null, { icao: 'RKPU', aircraftId: null }],
  [
    "at the pilot's aircraft if a hired crew is flying it",
    { aiActiveMissions: [{ aircraft_own_id: 7 }] },
    null,
    { icao: null, aircraftId: 7 },
  ],
  [
    "without a target during the player's own flight, which the map follows anyway",
    {},
    { selectedAircraftId: 7 },
    { icao: null, aircraftId: null },
  ],
])('when the player looks for a pilot on the map, the map opens %s', async (_rule, player, mission, expected) => {
  const { walk, showPilotOnMap, usePlaceToShow, usePlayerStore, useMissionStore } = await openStaff();
  usePlayerStore.setState(castPartialObject(player));
  // The phase is the same in all rows. Without an active mission it has no effect, because
  // `isOwnFlight` needs both.
  useMissionStore.setState(castPartialObject({ activeMission: mission, phase: 'EN_ROUTE' }));
  expect(walk(() => showPilotOnMap(7, view)).shown).toBe('map');
  expect(usePlaceToShow.getState()).toEqual(expected);
});

test('the map remembers which aircraft the player wants to see, but only while this aircraft is flying', async () => {
  const { showAircraftOnMap, forgetParkedAircraftToShow, usePlaceToShow, usePlayerStore, useMissionStore } = await openStaff();
  // Does by hand what happens when the map opens: sets the target, then drops it if the aircraft
  // isn't flying.
  const openMap = () => {
    showAircraftOnMap(7);
    forgetParkedAircraftToShow();
    return usePlaceToShow.getState().aircraftId;
  };
  expect(openMap()).toBeNull();
  usePlayerStore.setState(castPartialObject({ aiActiveMissions: [{ aircraft_own_id: 7 }] }));
  expect(openMap()).toBe(7);
  // With the crew's mission gone, only the player's own flight can keep the target in the next
  // check.
  usePlayerStore.setState({ aiActiveMissions: [] });
  useMissionStore.setState(castPartialObject({ activeMission: { id: 'm', selectedAircraftId: 7 }, phase: 'IN_FLIGHT' }));
  expect(openMap()).toBe(7);
  // Nothing calls `forgetParkedAircraftToShow` here. The target goes because its store is reset
  // when the id of the active mission changes.
  useMissionStore.getState().abandonMission();
  expect(usePlaceToShow.getState().aircraftId).toBeNull();
});

test('the staff screen restores its filter and selection only if the player comes straight back from the map', async () => {
  const { walk, showPilotOnMap, goBack, changeTab } = await openStaff();
  walk(() => showPilotOnMap(7, view));
  expect(walk(goBack)).toMatchObject({ shown: 'staff', staffView: view });
  walk(() => showPilotOnMap(7, view));
  walk(() => changeTab('main'));
  expect(walk(() => changeTab('staff')).staffView).toBeNull();
});

test("the map doesn't open for an aircraft that the company no longer has", async () => {
  const { walk, showPilotOnMap } = await openStaff();
  // No aircraft has the id 8, so `showPilotOnMap` returns before it touches the target or the tab.
  expect(walk(() => showPilotOnMap(8, view)).shown).toBe('staff');
});
