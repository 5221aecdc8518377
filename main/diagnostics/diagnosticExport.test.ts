import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import type { DesktopWindow } from '../../desktop/desktop.ts';
import { createSaveWithSimulatedPage } from '../shell/testSaveWithSimulatedPage.ts';
import { createManualClock } from '../testClock.ts';
import { pickAllowedEventFields } from './diagnosticEventWithAllowedFields.ts';
import { createDiagnosticHandlers, selectExportedEvents } from './diagnosticExport.ts';
import { createDiagnostics } from './diagnostics.ts';

const createExport = () => {
  const folder = mkdtempSync(path.join(tmpdir(), 'export-'));
  onTestFinished(() => rmSync(folder, { recursive: true, force: true }));
  const db = createSaveWithSimulatedPage().gameState;
  const clock = createManualClock();
  const currentAccountScope = () => 'account:7';
  const diagnostics = createDiagnostics({
    userData: folder,
    application: folder,
    packaged: true,
    currentAccountScope,
    clock,
    openGameState: () => db,
    getGameStateDb: () => db,
  });
  const saveFile = vi.fn<DesktopWindow['saveFile']>(async () => 'saved');
  const window: { current: Pick<DesktopWindow, 'saveFile'> | null } = { current: { saveFile } };
  const services = { desktop: { version: '1.2.3' }, mainWindow: () => window.current, diagnostics, currentAccountScope, clock };
  const handlers = createDiagnosticHandlers(services);
  const exported = () => JSON.parse(String(Buffer.from(saveFile.mock.lastCall?.[2] ?? [])));
  return { ...diagnostics, db, handlers, save: handlers['diagnostics:export'], saveFile, window, exported };
};

test('the diagnostic file contains the recorded events, but nothing personal except the account id', async () => {
  const { handlers, save, saveFile, exported, syncFailureReporter } = createExport();
  syncFailureReporter.record(7_654_321, 'SYNC_FAILED', 'state_sync');
  const flight = { mission_id: 'm-1', phase: 'IN_FLIGHT', captain: 'Mina', backend_seq: 4 };
  handlers['diagnostics:record-flight']({ event: 'MISSION_FAILURE_NOTICE', context: flight, reason: 'CRASH' });
  handlers['diagnostics:record-flight']({ event: 'CHAT', context: { mission_id: 'Mina' } });
  expect(await save()).toEqual({ ok: true, canceled: false });
  const [name, filter] = saveFile.mock.lastCall ?? [];
  expect([name, filter?.extension]).toEqual(['Wingloom-diagnostic-2024-01-01.wldiag', 'wldiag']);
  const file = exported();
  expect(file).toMatchObject({
    format_version: 1,
    app: { version: '1.2.3' },
    log_retention: { dropped_events: 0 },
    events: [
      { event: 'AUTHORITY_SYNC_FAILURE_REPORT', context: { account_id: 7_654_321 } },
      { event: 'MISSION_FAILURE_NOTICE', reason: 'CRASH' },
    ],
    mission_diagnostics: { history: { entries: [{ id: 'm-1', terminal: true, state: { reason: 'CRASH' } }] } },
  });
  expect(JSON.stringify(file)).not.toMatch(/Mina|account:7/);
});

test("the diagnostic file contains the active mission's route, but no token, and no free text that could name the player", async () => {
  const { db, save, exported, recordConnectionDiagnostic } = createExport();
  const mission = { id: 'm-2', departure: 'RKPU', token: 'offer.secret', dispatcherSnapshot: { name: 'Mina' } };
  db.prepare("INSERT INTO user_status (id, active_mission_json, active_mission_phase) VALUES (1, ?, 'IN_FLIGHT')").run(
    JSON.stringify(mission),
  );
  const report = { cause_code: 'PIPE_LOST', reason: 'C:\\Users\\Mina is gone', operation: 'Mina' };
  recordConnectionDiagnostic('SIM_RECOVERY', pickAllowedEventFields('SIM_RECOVERY', report));
  await save();
  const file = exported();
  expect(file.mission_diagnostics).toMatchObject({
    current: { player: { departure: 'RKPU' } },
    history: { entries: [{ id: 'm-2', state: { cause_code: 'PIPE_LOST' } }] },
  });
  expect(JSON.stringify(file)).not.toMatch(/Mina|secret/);
});

test("if the diagnostic file isn't saved, the page is told whether the player has cancelled the dialog", async () => {
  const { save, saveFile, window } = createExport();
  saveFile.mockResolvedValueOnce('cancelled');
  expect(await save()).toEqual({ ok: false, canceled: true });
  saveFile.mockRejectedValueOnce(new Error('no'));
  expect(await save()).toEqual({ ok: false, canceled: false });
  window.current = null;
  expect(await save()).toEqual({ ok: false, canceled: false });
});

test('the diagnostic file contains the events of the recorded missions, and general events from the same time', () => {
  const event = (session_id: string, mission_id?: string, timestamp = '2024-01-01T00') => ({
    timestamp,
    session_id,
    event: 'SIM_CONNECTED',
    context: mission_id ? { mission_id } : {},
  });
  const mine = { kind: 'PLAYER', id: 'm', updated_at: '', terminal: false, omitted_events: 0, state: {}, events: [] } as const;
  const events = [event('a'), event('b'), event('b', 'm'), event('b', 'other'), event('c', undefined, '2024-01-03')] as const;
  const select = (entries: readonly (typeof mine)[]) =>
    selectExportedEvents(events as never, { entries, oldest_included_event_at: '2024-01-02' }, '', {
      sessionId: 'now',
      now: '2024-01-04',
    });
  expect(select([mine]).events).toEqual([events[1], events[2], events[4]]);
  expect(select([]).events).toEqual([events[0], events[1], events[4]]);
});
