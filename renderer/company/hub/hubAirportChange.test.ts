import { expect, test } from 'vitest';
import type { AirportWithRunways } from '../../../rules/records/airports.ts';
import type { ServerEconomy } from '../../../rules/records/server/company.ts';
import type { OwnedAircraft } from '../../state/ownedAircraft.ts';
import { castPartialObject, loadPage } from '../../state/testStoresFilledFromSave.ts';

const company = { hub_transfer_available_at: null, purchase_delivery_count: 0, maintenance_aircraft_count: 0 };

const openOffice = async (state: object, answer: object) => {
  const page = await loadPage(
    { hubs: ['RKPU'] },
    {
      companyState: () => Promise.resolve(state),
      hubDesignate: () => Promise.resolve(answer),
      getMovementProjection: () => ({ epoch: '', sequence: 0, aircraft: [], employees: [], aiMissions: [] }),
      ensureCheckRide: () => Promise.resolve(0),
    },
  );
  const aircraft = [castPartialObject<OwnedAircraft>({ category: 'Single Piston', status: '대기중', ai_status: 'IDLE' })];
  page.usePlayerStore.setState({ aircraft, currentAirportIcao: 'RKPS', balance: 50_000, hubTransferUsed: 1 });
  const { useAirports } = await import('../../state/referenceData.ts');
  const airport = castPartialObject<AirportWithRunways>({ type: 'medium_airport' });
  useAirports.setState({ RKPU: airport, RKPS: airport });
  return { ...page, ...(await import('./hubAirportChange.ts')), ...(await import('../shownCompanyDialog.ts')) };
};

test.each<[string, object, boolean]>([
  ['the hub was moved recently', { hub_transfer_available_at: '2020-01-01T00:00:00Z' }, false],
  ['a new aircraft is still to be delivered', { purchase_delivery_count: 1 }, false],
  ['an aircraft is in maintenance', { maintenance_aircraft_count: 2 }, false],
  ['nothing is in the way', {}, true],
])('a player who wants to move the hub sees the price, or reads what prevents the move (%s)', async (_, state, isAsked) => {
  const office = await openOffice({ ok: true, data: { company: { ...company, ...state } } }, {});
  await office.handleHubTransferClick();
  expect(office.useCompanyDialog.getState().dialog).toBe(isAsked ? 'hub transfer' : null);
  expect(office.useHubTransfer.getState().message?.ok).toBe(isAsked ? undefined : false);
});

test('the server’s answer about moving the hub doesn’t close the dialog in which the player is assigning staff', async () => {
  const economy = castPartialObject<ServerEconomy>({ balance: 50_000 });
  const moved = { ok: true, data: { economy, transfer: { amount: 0, is_refund: false, icao: 'RKPS' } } };
  const office = await openOffice({ ok: true, data: { company } }, moved);
  for (const ask of [office.handleHubTransferClick, office.handleDesignateHub]) {
    const asking = ask();
    office.openAssignmentDialog();
    await asking;
    expect(office.useCompanyDialog.getState().dialog).toBe('assignments');
    office.leaveCompanyScreen();
  }
});

test('if the player leaves the office before the server has answered, the dialog for moving the hub doesn’t open', async () => {
  const office = await openOffice({ ok: false }, {});
  const asking = office.handleHubTransferClick();
  office.leaveCompanyScreen();
  office.resetHubTransfer();
  await asking;
  expect(office.useCompanyDialog.getState().dialog).toBeNull();
});

test('the player can try to move the hub even if the server hasn’t answered whether the move is possible', async () => {
  const office = await openOffice({ ok: false }, { ok: false, code: 'CONFLICT', message: '{"code":"INVALID_DESTINATION"}' });
  await office.handleHubTransferClick();
  await office.handleDesignateHub();
  expect(office.useCompanyDialog.getState().dialog).toBe('hub transfer');
  expect(office.useHubTransfer.getState()).toMatchObject({ isMoving: false, error: expect.any(String) });
  expect(office.usePlayerStore.getState().balance).toBe(50_000);
});

test('the price for moving the hub is written into the ledger', async () => {
  const economy = castPartialObject<ServerEconomy>({ balance: 30_000 });
  const transfer = { amount: 20_000, is_refund: false, icao: 'RKPS' };
  const office = await openOffice({ ok: false }, { ok: true, requestId: 'r', data: { economy, transfer } });
  await office.handleDesignateHub();
  const entry = {
    source_key: 'request:r',
    type: 'HUB_TRANSFER',
    amount: -20_000,
    balance_after: 30_000,
    description: 'RKPU → RKPS',
  };
  expect(office.takeCalls()).toContainEqual(['addTransaction', expect.objectContaining(entry)]);
  expect(office.useHubTransfer.getState().message?.ok).toBe(true);
});
