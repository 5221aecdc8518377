import { mkdtempSync, readdirSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { createFleetAuditLog } from '../diagnostics/fleetAuditLog.ts';
import { createSilentDiagnostics } from '../diagnostics/testDiagnostics.ts';
import { createSaveWithSimulatedPage } from '../shell/testSaveWithSimulatedPage.ts';
import { runAndLogAircraftDeal } from './aircraftDealAuditLog.ts';

test('the audit log shows whether the player has sold an aircraft or returned a leased one', async () => {
  const directory = mkdtempSync(path.join(tmpdir(), 'trail-'));
  onTestFinished(() => rmSync(directory, { recursive: true }));
  const db = createSaveWithSimulatedPage().gameState;
  db.exec("INSERT INTO owned_aircraft (id, aircraft_id, server_instance_id) VALUES (1, 'SP001', 'a-1')");
  const aircraftAudit = createFleetAuditLog({ directory, openGameState: () => db });
  const services = { save: { getGameStateDb: () => db }, diagnostics: { ...createSilentDiagnostics(), aircraftAudit } };
  const about = { aircraft_instance_id: 'a-1' };
  const send = async () => ({ ok: true, data: null, requestId: 'r', replayed: false }) as const;
  const amount = { sale_price: 5, transaction_id: 't' };
  await runAndLogAircraftDeal(services, { name: 'AIRCRAFT_SALE', about, send, onSuccess: () => ({ amount }) });
  await runAndLogAircraftDeal(services, { name: 'LEASE_RETURN', about, send, onSuccess: () => ({}) });

  const [name = ''] = readdirSync(directory);
  const lines = readFileSync(path.join(directory, name), 'utf8').trim().split('\n');
  const [, sold, , returned] = lines.map((line) => JSON.parse(line));
  expect(sold).toMatchObject({
    event: 'AIRCRAFT_SALE_CONFIRMED',
    reason: 'AIRCRAFT_SOLD',
    after: null,
    authoritative_amount: amount,
  });
  expect(returned).toMatchObject({ event: 'LEASE_RETURN_CONFIRMED', reason: 'LEASE_RETURNED' });
});
