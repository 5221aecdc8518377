import { expect, test } from 'vitest';
import { createTestPlayer } from '../../sandbox/testPlayer.ts';
import { startTestSandbox } from '../../sandbox/testSandbox.ts';
import { createTestAuthority } from './testAuthority.ts';

const sandbox = await startTestSandbox();

test('x', async () => {
  const player = createTestPlayer(sandbox);
  await player.foundCompany();
  sandbox.switches.grant({ google_sub: 'tester', economy: { balance: 1e7 } });
  const a = createTestAuthority({ address: sandbox.address, token: player.token });
  await a.takeOver();
  const c = await a.compare();
  expect(c.saved).toEqual(c.onServer);
  const r = await a.v1Caller.mutate(
    'purchaseAircraft',
    { aircraft_type_id: 'SP002', pickup_icao: 'RKSI', registration: 'HL1111', discount_item_id: null },
    'p',
  );
  console.log(JSON.stringify(r).slice(0, 1500));
  const d = await a.compare();
  expect(d.saved).toEqual(d.onServer);
});
