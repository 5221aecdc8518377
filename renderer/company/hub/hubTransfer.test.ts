import { expect, test } from 'vitest';
import type { AirportWithRunways } from '../../../rules/records/airports.ts';
import type { ServerEconomy } from '../../../rules/records/server/company.ts';
import type { OwnedAircraft } from '../../state/ownedAircraft.ts';
import { loadPage, partly } from '../../state/testPage.ts';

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
  const aircraft = [partly<OwnedAircraft>({ category: 'Single Piston', status: '대기중', ai_status: 'IDLE' })];
  page.usePlayerStore.setState({ aircraft, currentAirportIcao: 'RKPS', balance: 50_000, hubTransferUsed: 1 });
  const { useAirports } = await import('../../state/referenceData.ts');
  const airport = partly<AirportWithRunways>({ type: 'medium_airport' });
  useAirports.setState({ RKPU: airport, RKPS: airport });
  return { ...page, ...(await import('./hubTransfer.ts')), ...(await import('../companyDialog.ts')) };
};

test.each<[string, object, boolean]>([
  ['moved yesterday', { hub_transfer_available_at: '2020-01-01T00:00:00Z' }, false],
  ['awaits an aircraft', { purchase_delivery_count: 1 }, false],
  ['has one in the workshop', { maintenance_aircraft_count: 2 }, false],
  ['is free to move', {}, true],
])('a company that %s is told so before the price', async (_, state, isAsked) => {
  const office = await openOffice({ ok: true, data: { company: { ...company, ...state } } }, {});
  await office.handleHubTransferClick();
  expect(office.useCompany.getState().dialog).toBe(isAsked ? 'hub transfer' : null);
  expect(office.useHubTransfer.getState().message?.ok).toBe(isAsked ? undefined : false);
});

test('an answer about the hub takes no other dialog away, nor the crews that the player is drafting in it', async () => {
  const economy = partly<ServerEconomy>({ balance: 50_000 });
  const moved = { ok: true, data: { economy, transfer: { amount: 0, is_refund: false, icao: 'RKPS' } } };
  const office = await openOffice({ ok: true, data: { company } }, moved);
  const { usePendingCrewAssignStore } = await import('../../state/crewCommit.ts');
  for (const ask of [office.handleHubTransferClick, office.handleDesignateHub]) {
    const asking = ask();
    office.openAssignments();
    await asking;
    expect(office.useCompany.getState().dialog).toBe('assignments');
    expect(usePendingCrewAssignStore.getState().draftOpen).toBe(true);
    office.leaveCompany();
  }
});

test('who leaves the office before the answer isn’t asked when he comes back', async () => {
  const office = await openOffice({ ok: false }, {});
  const asking = office.handleHubTransferClick();
  office.leaveCompany();
  office.resetHubTransfer();
  await asking;
  expect(office.useCompany.getState().dialog).toBeNull();
});

test('the server decides when the company could not be asked, and its refusal leaves everything as it was', async () => {
  const office = await openOffice({ ok: false }, { ok: false, code: 'CONFLICT', message: '{"code":"INVALID_DESTINATION"}' });
  await office.handleHubTransferClick();
  await office.handleDesignateHub();
  expect(office.useCompany.getState().dialog).toBe('hub transfer');
  expect(office.useHubTransfer.getState()).toMatchObject({ isMoving: false, error: expect.any(String) });
  expect(office.usePlayerStore.getState().balance).toBe(50_000);
});

test('a paid move stands in the ledger', async () => {
  const economy = partly<ServerEconomy>({ balance: 30_000 });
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
