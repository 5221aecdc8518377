import { expect, test } from 'vitest';
import type { CatalogueAircraft } from '../../../rules/records/aircraft.ts';
import type { ActiveMission } from '../../../rules/records/mission.ts';
import type { StaffRecord } from '../../state/employeeRowConversion.ts';
import type { OwnedAircraft } from '../../state/ownedAircraft.ts';
import { castPartialObject, loadPage } from '../../state/testStoresFilledFromSave.ts';

/**
 * Loads the page. The player is at the same airport as an aircraft whose captain is an employee. The server takes 20 ms to
 * answer.
 */
const openOffice = async () => {
  const aircraft = castPartialObject<OwnedAircraft>({ id: 7, aircraft_id: 'SP002', parked_icao: 'RKSI', short_name: 'C172' });
  const page = await loadPage(null, {
    employeeAssignBatch: async () => {
      await new Promise((resolve) => setTimeout(resolve, 20));
      return { ok: true, data: {} };
    },
    getMovementProjection: () => ({ epoch: '', sequence: 0, aircraft: [], employees: [], aiMissions: [] }),
    // In this test, every other airport is 170.6 nautical miles from RKSI. The journey costs $86, because the server rounds the
    // distance to 171 before it computes the price.
    getByIcao: async (icao) => ({ icao, lat: icao === 'RKSI' ? 37 : 37 - 170.6 / 60.0405, lon: 127 }),
    travel: async () => ({ ok: true, data: { economy: { balance: 914, version: 2 }, travel: { to_icao: 'RKSI' } } }),
  });
  const { useAircraftCatalogue } = await import('../../state/referenceData.ts');
  const type = { aircraft_id: 'SP002', category: 'Single Piston', engine_count: 1, size: 'small' } as const;
  useAircraftCatalogue.setState({ types: [castPartialObject<CatalogueAircraft>(type)] });
  const captain = castPartialObject<StaffRecord>({
    hired_id: 1,
    name: 'Ina',
    role: 'PILOT',
    assigned_aircraft_id: 7,
    pilot_slot: 'CAPTAIN',
    skills: [],
  });
  page.useStaffStore.setState({ employees: [captain] });
  page.usePlayerStore.setState({ aircraft: [aircraft], currentAirportIcao: 'RKSI', balance: 1000 });
  const { useAssignmentDialog } = await import('./assignments.ts');
  const seat = () => page.usePlayerStore.getState().assignedAircraftId;
  return {
    ...page,
    ...(await import('./pilotSeatAssignment.ts')),
    aircraft,
    captain,
    seat,
    message: () => useAssignmentDialog.getState().message,
  };
};

test('a player who takes a captain’s seat, and leaves it before the server has answered, ends up without a seat', async () => {
  const { seatPlayerAsCaptain, leaveCaptainSeat, aircraft, seat, message } = await openOffice();
  const sitting = seatPlayerAsCaptain(aircraft);
  await new Promise((resolve) => setTimeout(resolve, 5));
  await Promise.all([sitting, leaveCaptainSeat(aircraft)]);
  expect([seat(), message()]).toEqual([null, expect.objectContaining({ ok: true })]);
});

test.each([1000, 0])(
  'a player who wants to take an employee’s seat in an aircraft at another airport is told the price of the journey there (balance: $%i)',
  async (balance) => {
    const { seatPlayerAsCaptain, usePlayerStore, aircraft, message } = await openOffice();
    usePlayerStore.setState({ currentAirportIcao: 'RKPU', balance });
    await seatPlayerAsCaptain(aircraft);
    expect(message()).toEqual({ ok: true, text: expect.stringMatching(/C172.*\$86.*Ina/) });
  },
);

test('a pilot is told which rating is missing, even if the aircraft’s category has another name', async () => {
  const { describeMissingRating, aircraft } = await openOffice();
  const { useAircraftCatalogue } = await import('../../state/referenceData.ts');
  const type = castPartialObject<CatalogueAircraft>({ aircraft_id: 'SP002', category: 'Turboprop', engine_count: 2 });
  useAircraftCatalogue.setState({ types: [type] });
  expect(describeMissingRating('Single', aircraft)).toMatch(/^Single — Multi /);
});

test('the player can’t change seats while a mission is being accepted', async () => {
  const { seatPlayerAsCaptain, leaveCaptainSeat, useMissionStore, aircraft, seat, message } = await openOffice();
  const { beginMissionAcceptance, finishMissionAcceptance } = useMissionStore.getState();
  beginMissionAcceptance('offer');
  await seatPlayerAsCaptain(aircraft);
  expect([seat(), message()]).toEqual([null, expect.objectContaining({ ok: false })]);
  finishMissionAcceptance('offer');
  await seatPlayerAsCaptain(aircraft);
  expect(seat()).toBe(7);
  beginMissionAcceptance('offer');
  await leaveCaptainSeat(aircraft);
  expect(seat()).toBe(7);
});

test('if a failed mission closes the dialog, the drafted crews are sent all the same', async () => {
  const { unassignPilot, captain, aircraft, takeCalls } = await openOffice();
  const { openAssignmentDialog, leaveCompanyScreen } = await import('../shownCompanyDialog.ts');
  openAssignmentDialog();
  await unassignPilot(captain, aircraft, 'CAPTAIN');
  takeCalls();
  leaveCompanyScreen();
  await new Promise((resolve) => setTimeout(resolve, 5));
  expect(takeCalls().map(([member]) => member)).toEqual(['employeeAssignBatch']);
});

test('an open dialog doesn’t keep the player’s mission from departing, and can be closed meanwhile', async () => {
  const { useMissionStore } = await openOffice();
  const { usePendingCrewAssignStore } = await import('../../state/crewChanges.ts');
  const { openAssignmentDialog, closeAssignmentDialog, useCompanyDialog } = await import('../shownCompanyDialog.ts');
  openAssignmentDialog();
  useMissionStore.setState({ activeMission: castPartialObject<ActiveMission>({ token: 't', selectedAircraftId: 8 }) });
  const beforeFreeze = async () => {
    await closeAssignmentDialog();
    return false;
  };
  await usePendingCrewAssignStore.getState().freezeForDeparture({ offerToken: 't', aircraftLocalId: 8, beforeFreeze });
  expect(useCompanyDialog.getState().dialog).toBeNull();
});
