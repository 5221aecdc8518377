import { beforeEach, expect, test, vi } from 'vitest';
import type { StaffView } from './tabs.ts';
import { loadPage, partly } from './testPage.ts';

const view: StaffView = { selectedEmployeeId: 'PLT001', roleFilter: 'PILOT', sortBy: 'grade', sortDir: 'desc' };

beforeEach(() => void vi.useFakeTimers());

/** The staff's screen, before a look at aircraft 7. */
const openStaff = async () => {
  const page = await loadPage(null);
  const { useTabs, ...tabs } = await import('./tabs.ts');
  const map = await import('./mapTarget.ts');
  const aircraft = partly<ReturnType<typeof page.usePlayerStore.getState>['aircraft'][number]>({ id: 7, parked_icao: 'RKPU' });
  page.usePlayerStore.setState({ aircraft: [aircraft], hubIcaos: ['RKPU'] });
  const walk = (step: () => void) => {
    step();
    vi.advanceTimersByTime(80);
    return useTabs.getState();
  };
  walk(() => tabs.changeTab('staff'));
  return { ...page, ...tabs, ...map, walk, aircraft };
};

test.each([
  ['a parked one at its airport', {}, null, { icao: 'RKPU', aircraftId: null }],
  ['one with a hired crew on its way', { aiActiveMissions: [{ aircraft_own_id: 7 }] }, null, { icao: null, aircraftId: 7 }],
  ['the one that the player flies nowhere else than he is', {}, { selectedAircraftId: 7 }, { icao: null, aircraftId: null }],
])('the map shows %s', async (_rule, player, mission, expected) => {
  const { walk, showPilotOnMap, useMapTarget, usePlayerStore, useMissionStore } = await openStaff();
  usePlayerStore.setState(partly(player));
  useMissionStore.setState(partly({ activeMission: mission, phase: 'EN_ROUTE' }));
  expect(walk(() => showPilotOnMap(7, view)).shown).toBe('map');
  expect(useMapTarget.getState()).toEqual(expected);
});

test('the map waits for no aircraft but the one that the player flies, and for that one no longer than its mission', async () => {
  const { showAircraftOnMap, forgetParkedTarget, useMapTarget, usePlayerStore, useMissionStore } = await openStaff();
  const openMap = () => {
    showAircraftOnMap(7);
    forgetParkedTarget();
    return useMapTarget.getState().aircraftId;
  };
  expect(openMap()).toBeNull();
  usePlayerStore.setState(partly({ aiActiveMissions: [{ aircraft_own_id: 7 }] }));
  expect(openMap()).toBe(7);
  usePlayerStore.setState({ aiActiveMissions: [] });
  useMissionStore.setState(partly({ activeMission: { id: 'm', selectedAircraftId: 7 }, phase: 'IN_FLIGHT' }));
  expect(openMap()).toBe(7);
  useMissionStore.getState().abandonMission();
  expect(useMapTarget.getState().aircraftId).toBeNull();
});

test('the way back from the map finds the staff as the player left them, another way does not', async () => {
  const { walk, showPilotOnMap, goBack, changeTab } = await openStaff();
  walk(() => showPilotOnMap(7, view));
  expect(walk(goBack)).toMatchObject({ shown: 'staff', staffView: view });
  walk(() => showPilotOnMap(7, view));
  walk(() => changeTab('main'));
  expect(walk(() => changeTab('staff')).staffView).toBeNull();
});

test('an aircraft that is gone opens no map', async () => {
  const { walk, showPilotOnMap } = await openStaff();
  expect(walk(() => showPilotOnMap(8, view)).shown).toBe('staff');
});
