import { afterEach, expect, test, vi } from 'vitest';
import type { LateAnswerAboutMaintenance } from '../../bridge/v1/fleet.ts';
import type { OwnedAircraftRow } from '../../rules/records/aircraft.ts';
import { castPartialObject, loadPage } from '../state/testStoresFilledFromSave.ts';
import type { MaintenanceResult } from './aircraftMaintenanceSessions.ts';

const log = vi.spyOn(console, 'error').mockReturnValue();
const noon = Date.parse('2026-05-04T12:00:00Z');
vi.useFakeTimers({ now: noon, toFake: ['Date'] });
afterEach(() => {
  vi.setSystemTime(noon);
  log.mockClear();
});

/** A maintenance session of ten minutes for 900 dollars. */
const session = (session_id: string, aircraft_instance_id = 'a1') => ({
  session_id,
  aircraft_instance_id,
  status: 'ACTIVE',
  cost: 900,
  duration_sec: 600,
  instant: false,
  due: false,
  started_at: '2026-05-04 11:55:00',
  due_at: '2026-05-04T12:05:00Z',
});
const completion = (session_id: string) =>
  castPartialObject<MaintenanceResult>({
    session: { ...session(session_id), status: 'COMPLETED' },
    mechanics: [],
    drops: ['IT01'],
  });
const aircraft = (id: number, status: OwnedAircraftRow['status']) =>
  castPartialObject<OwnedAircraftRow>({
    id,
    status,
    server_instance_id: `a${id}`,
    parked_icao: 'RKSI',
    short_name: `C${id}`,
    name: '',
  });

const openHangar = async (
  fleet: readonly OwnedAircraftRow[],
  stored: Readonly<Record<string, object>> = {},
  answers: Parameters<typeof loadPage>[1] = {},
) => {
  let sequence = 0;
  const projection = () => ({ epoch: 'A', sequence: ++sequence, aircraft: fleet, employees: [], aiMissions: [] });
  const page = await loadPage(
    { aircraft: fleet },
    {
      getMovementProjection: projection,
      getMovementProjectionAsync: async () => projection(),
      writeProgressSync: () => ({ ok: true }),
      ...answers,
    },
  );
  const storage = await import('../state/gameProgressStorage.ts');
  const texts = Object.entries(stored).map(([key, value]) => [`wl_maint_${key}`, JSON.stringify(value)]);
  storage.hydrateGameProgressStorage(Object.fromEntries(texts), 'epoch');
  const sessions = await import('./aircraftMaintenanceSessions.ts');
  const known = () =>
    Object.values(sessions.useMaintenanceStore.getState().maintenanceSessions).map(({ localId, sessionId }) => [
      localId,
      sessionId,
    ]);
  return {
    ...page,
    ...sessions,
    known,
    ...(await import('./reconcileMaintenanceWithServer.ts')),
    ...(await import('./maintenanceCompletion.ts')),
  };
};

test('after the player has signed in, the page has the same maintenance sessions as the server', async () => {
  const old = { sessionId: 'old', cost: 1, started_at: '2026-05-01 00:00:00', due_at: '2026-05-01 00:10:00' };
  const { applyMaintenanceLoginReconcile, persistedSession, known } = await openHangar(
    [aircraft(1, '정비중'), aircraft(2, '대기중'), aircraft(3, '대기중')],
    { 2: old, 3: { ...old, sessionId: 'done' } },
    {
      maintenanceReconcilePlan: async () => ({
        ok: true,
        plan: { shouldEnterMaintenance: [{ localId: 1, sessionId: 's1' }], shouldLeaveMaintenance: [2, 3], completable: [] },
        sessions: [session('s1')],
        completionReceipts: [{ localId: 3, result: completion('done') }],
      }),
    },
  );
  await applyMaintenanceLoginReconcile();
  expect(known()).toEqual([
    [1, 's1'],
    [3, 'done'],
  ]);
  expect(persistedSession(1)).toMatchObject({ startMs: noon - 300_000, totalMs: 600_000, timeMin: 10, acName: 'C1' });
  expect(persistedSession(2)).toBeNull();
});

test.each([
  [
    'times as numbers are accepted',
    { sessionId: 's', cost: 9, startMs: noon, totalMs: 60_000 },
    { due_at: '2026-05-04T12:01:00.000Z' },
  ],
  [
    'an end before the beginning counts as a length of 0',
    { sessionId: 's', cost: 9, startMs: noon, totalMs: -5 },
    { totalMs: 0 },
  ],
  ['without a price the session is ignored', { sessionId: 's', startMs: noon, totalMs: 5 }, null],
  ['without times the session is ignored', { sessionId: 's', cost: 9 }, null],
])('an outdated or incomplete maintenance session in the save is repaired or ignored: %s', async (_, stored, read) => {
  const { persistedSession } = await openHangar([], { 1: stored });
  if (read) expect(persistedSession(1)).toMatchObject(read);
  else expect(persistedSession(1)).toBeNull();
});

test('the result of finished maintenance is kept until the player has been told of it', async () => {
  let isRefused = true;
  let acknowledgements = 0;
  const refused = { ok: false, status: 0, code: 'NETWORK_ERROR', retryable: true };
  const { pollMaintenanceCompletion, takeCalls, known } = await openHangar(
    [aircraft(1, '정비중')],
    // Earlier versions didn't store what the aircraft is called and where it is.
    { 1: { ...session('s1'), sessionId: 's1' } },
    {
      maintenanceComplete: async () => (isRefused ? refused : { ok: true, data: completion('s1') }),
      getAll: async () => [{ item_id: 'IT01', name_kr: '망치' }],
      maintenanceCompleteLocalAck: async () => {
        if (acknowledgements++ === 0) throw new Error('MAINTENANCE_MAIL_NOT_SAVED');
        return true;
      },
    },
  );
  const callsAfter = async (passed: number) => {
    vi.setSystemTime(noon + passed);
    pollMaintenanceCompletion();
    pollMaintenanceCompletion();
    // Waits until all simulated answers have arrived.
    await new Promise((resolve) => setImmediate(resolve));
    return takeCalls().filter(([member]) => /^(maintenance|add)/.test(String(member)));
  };
  const asked = ['maintenanceComplete', 's1'];
  expect(await callsAfter(299_000)).toEqual([]);
  expect(known()).toEqual([[1, 's1']]);
  expect(await callsAfter(300_000)).toEqual([asked]);
  // The server failed to answer a second ago, so it isn't asked again yet.
  expect(await callsAfter(301_000)).toEqual([]);
  isRefused = false;
  const told = [
    asked,
    [
      'add',
      expect.objectContaining({
        delete_trigger: 'MAINTENANCE:s1',
        from_name: 'RKSI 현지 정비사',
        subject: 'C1 정비 완료! 🔧',
        body: expect.stringMatching(/900.*10분.*• 망치/s),
      }),
    ],
    ['maintenanceCompleteLocalAck', 's1'],
  ];
  expect(await callsAfter(311_000)).toEqual(told);
  expect(known()).toEqual([[1, 's1']]);
  expect(await callsAfter(322_000)).toEqual(told);
  expect(known()).toEqual([]);
  const { readMaintenanceCompleteNotices } = await import('../state/aircraftMaintenanceNotices.ts');
  const drops = [{ itemId: 'IT01', name: '망치', grade: null, source: null }];
  expect(readMaintenanceCompleteNotices()).toMatchObject([
    { sessionId: 's1', actualCost: 900, mechanics: [{ local: true }], drops },
  ]);
});

test('the page asks the server to finish maintenance as soon as it is due, and asks again if no answer comes', async () => {
  vi.useFakeTimers({ now: noon });
  const asked: [session: string, minute: number][] = [];
  const { completeMaintenanceWhenDue, recordMaintenanceSession, toStartedMaintenance } = await openHangar(
    [aircraft(1, '정비중'), aircraft(2, '정비중')],
    { 1: { ...session('s1'), sessionId: 's1' } },
    {
      maintenanceComplete: async (id) => {
        asked.push([String(id), Math.floor((Date.now() - noon) / 60_000)]);
        return { ok: false, status: 0, code: 'NETWORK_ERROR', retryable: true };
      },
    },
  );
  const stop = completeMaintenanceWhenDue();
  recordMaintenanceSession(toStartedMaintenance(2, { ...session('s2'), due_at: '2026-05-04T12:02:00Z' }));
  await vi.advanceTimersByTimeAsync(119_000);
  expect(asked).toEqual([]);
  await vi.advanceTimersByTimeAsync(3000);
  expect(asked).toEqual([['s2', 2]]);
  await vi.advanceTimersByTimeAsync(11_000);
  expect(asked).toHaveLength(2);
  await vi.advanceTimersByTimeAsync(168_000);
  expect(asked).toContainEqual(['s1', 5]);
  stop();
  const askedBefore = asked.length;
  await vi.advanceTimersByTimeAsync(60_000);
  expect(asked).toHaveLength(askedBefore);
  vi.useFakeTimers({ now: noon, toFake: ['Date'] });
});

test('a late answer about earlier maintenance doesn’t end the aircraft’s present maintenance', async () => {
  const { applyMaintenanceSyncedEvent, recordMaintenanceSession, toStartedMaintenance, known, takeCalls } = await openHangar([
    aircraft(1, '정비중'),
  ]);
  recordMaintenanceSession(toStartedMaintenance(1, session('new')));
  const finished = { op: 'COMPLETE', localId: 1, sessionId: 'old', result: completion('old') } as const;
  applyMaintenanceSyncedEvent(castPartialObject<LateAnswerAboutMaintenance>(finished));
  expect(known()).toEqual([[1, 'new']]);
  expect(takeCalls().map(([member]) => member)).not.toContain('add');
  const cancelled = { op: 'CANCEL', localId: 1, sessionId: 'new', economy: { balance: 5 } };
  applyMaintenanceSyncedEvent(cancelled as unknown as LateAnswerAboutMaintenance);
  expect(known()).toEqual([]);
});
