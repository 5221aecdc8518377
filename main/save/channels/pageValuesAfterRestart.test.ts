import { mkdirSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { createSimulatedComputer, createSimulatedDesktop } from '../../../desktop/simulated/simulatedDesktop.ts';
import { startProgram } from '../../shell/startProgram.ts';
import { createManualClock } from '../../testClock.ts';
// `runProgram.ts` is loaded before the tests begin, because loading it can take longer than a test is allowed to run.
import '../../shell/runProgram.ts';

let machine: ReturnType<typeof createSimulatedComputer>;
beforeEach(() => {
  machine = createSimulatedComputer();
  const bundle = path.join(machine.folders.application, 'dist', 'main');
  mkdirSync(bundle, { recursive: true });
  writeFileSync(path.join(bundle, 'bridge.js'), '// bridge');
});
afterEach(() => machine.remove());

const start = async () => {
  const desktop = createSimulatedDesktop({ machine });
  const clock = createManualClock();
  await startProgram(desktop, { args: [], env: {}, clock });
  const window = desktop.windows[0];
  if (!window) throw new Error('NO_WINDOW');
  return { window, clock, desktop };
};

test('after the page is reloaded or the program is restarted, the page reads the values that it saved last', async () => {
  const first = await start();
  expect(first.window.page.sync('gamestate:new-game-sync', [{ hubIcao: 'RJTT' }])).toEqual({ ok: true });
  const { employees } = first.window.page.sync('gamestate:load-sync', []) as { employees: [{ hired_id: number }] };
  const [{ hired_id }] = employees;
  // The test doesn't await these writes, but the save must contain them nevertheless.
  first.window.page.request('gamestate:save-user', [{ company_name: 'Wingloom Air', assigned_aircraft_id: 1 }]);
  first.window.page.request('gamestate:upsert-employee', [{ hired_id, loyalty: 81 }]);
  first.window.page.request('gamestate:upsert-employee', [{ hired_id, loyalty: 82, status: 'STRIKE' }]);
  const left = {
    user: { company_name: 'Wingloom Air', assigned_aircraft_id: 1 },
    employees: [{ loyalty: 82, status: 'STRIKE' }],
  };
  expect(first.window.page.sync('gamestate:load-sync', [])).toMatchObject(left);
  await first.window.reload();
  expect(first.window.page.sync('gamestate:load-sync', [])).toMatchObject(left);

  const end = async ({ window, clock, desktop }: typeof first) => {
    window.closeByPlayer();
    await clock.advance(2000);
    expect(desktop.exitCodes).toEqual([0]);
  };
  await end(first);
  const second = await start();
  expect(second.window.page.sync('gamestate:load-sync', [])).toMatchObject(left);
  await end(second);
});
