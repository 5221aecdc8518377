import { expect, test } from 'vitest';
import type { ServerMaintenanceSession } from '../../rules/records/server/autonomousCalls.ts';
import type { ServerCompany, ServerEmployee } from '../../rules/records/server/company.ts';
import type { MasterEmployee } from '../../rules/records/staff.ts';
import { parseServerTimeMs } from '../../rules/times.ts';
import { planCompanyReconcile, readLocalStateSnapshot } from '../company/companyState.ts';
import { readRewardEventDisplay } from '../company/eventsWithExtraRewards.ts';
import { buildPurchaseTransitDisplay } from '../mirror/aircraftMirror.ts';
import { planEmployeeMirror } from '../mirror/employeeMirror.ts';
import { applyInventoryMirror } from '../mirror/itemsAndVisitedAirports.ts';
import type { PendingOperation } from '../serverLink/pendingQueue.ts';
import { createSaveWithSimulatedPage } from '../shell/testSaveWithSimulatedPage.ts';
import { createMaintenanceReconcilePlan, planMaintenanceReconcile } from './aircraftEnteringOrLeavingMaintenance.ts';

const event = {
  id: 'e',
  startsAt: '2026-01-01T00:00:00Z',
  endsAt: '2026-01-02T00:00:00Z',
  xpMultiplier: 2,
  cashMultiplier: 1,
  kinds: ['ai'],
};
test.each<[string, unknown, boolean]>([
  ['a complete event is shown', [event], true],
  ['an empty list is accepted', [], true],
  ['the same event twice is refused', [event, event], false],
  ['an event that is over before it begins is refused', [{ ...event, endsAt: event.startsAt }], false],
  ['an event with local times is refused', [{ ...event, endsAt: '2026-01-02T00:00:00+09:00' }], false],
  ['an event that multiplies money by zero is refused', [{ ...event, cashMultiplier: 0 }], false],
  ['an event for an unknown kind of mission is refused', [{ ...event, kinds: ['ai', 'moon'] }], false],
])('reward events are checked before they are shown: %s', (_, events, isShown) => {
  const display = readRewardEventDisplay(events, '2026-01-01T12:00:00Z', 5);
  expect(display).toEqual(isShown ? { events, serverTime: Date.UTC(2026, 0, 1, 12), receivedAt: 5 } : null);
});

test.each([
  ['new', 1000, 200, 3_600_000],
  ['new', 0, null, 0],
  ['used', 1, null, 60_000],
] as const)(
  'a %s aircraft that is bought %i nautical miles away, and flies at %s knots, arrives after %i ms',
  (kind, distance, speed, durationMs) => {
    expect(buildPurchaseTransitDisplay(kind, distance, speed, parseServerTimeMs('1970-01-01')).ferry_eta).toBe(
      new Date(durationMs).toISOString(),
    );
  },
);

test('the comparison of save and server lists every difference between them', () => {
  const { gameState, read } = createSaveWithSimulatedPage();
  gameState.exec(`INSERT INTO user_status (id, office_level, training_manual) VALUES (1, 2, 5); INSERT INTO hubs (icao) VALUES ('RKSI');
    INSERT INTO inventory (item_id, quantity, acquired_at, source) VALUES ('B', 1, '', 'DROP'), ('B', 1, '', 'DROP'), ('C', 1, '', 'DROP')`);
  const company = { office_level: 2, training_manual: 5, hub_transfer_used: false, hub: { icao: 'RKSI' } } as ServerCompany;
  const items = [
    { item_id: 'A', quantity: 3 },
    { item_id: 'B', quantity: 4 },
  ];
  const compare = (server: ServerCompany) =>
    planCompanyReconcile(
      readLocalStateSnapshot(() => gameState),
      server,
      items,
    );

  expect(compare({ ...company, hub: null, office_level: 3 })).toMatchObject({
    hub: { local: 'RKSI', server: null },
    office: { local: 2, server: 3 },
    items: [
      { item_id: 'A', local: 0, server: 3 },
      { item_id: 'B', server: 4 },
      { item_id: 'C', local: 1, server: 0 },
    ],
  });
  applyInventoryMirror(gameState, items, 'now');
  expect(read('SELECT item_id, quantity, source FROM inventory ORDER BY item_id')).toEqual(
    items.map((item) => ({ ...item, source: 'SERVER_SYNC' })),
  );
  expect(compare(company)).toEqual({ hub: null, office: null, trainingManual: null, hubTransferUsed: null, items: [] });
});

test('the maintenance plan lists the aircraft whose maintenance has to begin or end in the save, to match the server', () => {
  const session = (aircraft_instance_id: string, due: boolean, status = 'ACTIVE') =>
    ({ session_id: `s-${aircraft_instance_id}`, aircraft_instance_id, due, status }) as ServerMaintenanceSession;
  const aircraft = (id: number, server_instance_id: string | null, status: '대기중' | '정비중') => ({
    id,
    server_instance_id,
    status,
  });
  const fleet = [aircraft(1, 'a', '대기중'), aircraft(2, 'b', '정비중'), aircraft(3, null, '정비중')];
  expect(planMaintenanceReconcile(fleet, [session('a', true), session('b', true, 'COMPLETED')])).toEqual({
    shouldEnterMaintenance: [{ localId: 1, sessionId: 's-a' }],
    shouldLeaveMaintenance: [2, 3],
    completable: ['s-a'],
  });
});

test('an employee whom the server lists twice is added to the save once', () => {
  const pilot = { instance_id: 'p', local_id: null, employee_type_id: 'PLT001', contract_status: 'CONTRACTED' } as ServerEmployee;
  const catalogue = { name: 'Kim' } as MasterEmployee;
  expect(planEmployeeMirror([pilot, pilot], [], () => catalogue).insert).toHaveLength(1);
});

test('the maintenance plan is available only after a synchronisation with the server', () => {
  const played = createSaveWithSimulatedPage();
  played.gameState.exec("INSERT INTO owned_aircraft (aircraft_id, name, server_instance_id) VALUES ('SP002', '', 'a')");
  const completed = (type: string, instance_id: string, isKept = true) =>
    ({ type, ...(isKept && { localResult: { ok: true, data: { aircraft: { instance_id } } } }) }) as PendingOperation;
  const operations = [
    completed('MAINTENANCE_COMPLETE', 'a'),
    completed('MAINTENANCE_COMPLETE', 'a', false),
    completed('MAINTENANCE_COMPLETE', 'sold'),
    completed('AIRCRAFT_TRANSIT_ARRIVAL', 'a'),
  ];
  let sessions: readonly ServerMaintenanceSession[] | null = null;
  const plan = createMaintenanceReconcilePlan({
    ...played,
    latestMaintenanceSessions: () => sessions,
    pendingQueue: { listForAccount: (accountId) => (accountId === 'account:7' ? operations : []) },
  });
  expect(plan()).toEqual({ ok: false, code: 'NO_SYNC' });
  sessions = [];
  expect(plan()).toMatchObject({
    ok: true,
    sessions,
    completionReceipts: [{ localId: 1, result: { aircraft: { instance_id: 'a' } } }],
  });
});
