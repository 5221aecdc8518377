import { mkdirSync, mkdtempSync, readdirSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { afterAll, expect, test, vi } from 'vitest';
import type { EndpointContext } from '../../gameServer/endpointDefinition.ts';
import { addItems } from '../../gameServer/inventory.ts';
import { addCaptainToAircraft, createTestCompany, employ } from '../../gameServer/testCompany.ts';
import { startTestGameServer } from '../../gameServer/testGameServer.ts';
import { createTokenSigner } from '../../gameServer/transport/tokenSigner.ts';
import { startSharedProgram } from './testProgram.ts';
import { createWishes, readCompanyBeforeWish } from './testWishes.ts';

const folder = mkdtempSync(path.join(tmpdir(), 'lost-file-'));
afterAll(() => rmSync(folder, { recursive: true, force: true }));
const gameServer = await startTestGameServer({ folder });
const game = await startSharedProgram({ ...gameServer, haste: 30 });

const supply = (turn: EndpointContext): void => {
  turn.book(1e9, 'GRANT');
  Object.assign(turn.game.economy, { level: 20, reputation: 60, special_currency: 5000 });
  addCaptainToAircraft(turn);
  employ(turn, 'PLT002', { current_rating: 'Single', dup_cards: 30 });
  for (const aircraft of turn.game.aircraft) aircraft.hobbs_hours = 10;
  addItems(turn, ['ITM_FUEL_A', ...['ENGINE', 'PROP', 'BODY', 'GEAR'].map((part) => `ITM_BP_C172_${part}`)]);
};

test("when the server has lost its newest data, the save returns to the server's older state, and the player can go on", async () => {
  const { googleSub } = await createTestCompany(gameServer, supply);
  await game.enter(googleSub);
  const wishes = createWishes({ clock: () => ({ now: '' }) });
  /** Makes all wishes, and returns how many succeed. Earlier wishes make some of the later ones impossible. */
  const playOn = async () => {
    let done = 0;
    for (const { before, ask } of wishes) {
      const result = await (async () => {
        await before?.(game.v1API, await readCompanyBeforeWish(game));
        return ask(game.v1API, await readCompanyBeforeWish(game));
      })().catch(() => null);
      if (result?.ok) done += 1;
    }
    return done;
  };
  await gameServer.restart();
  // This folder keeps the server from copying its database again while it runs, so that only the copy from its start remains.
  mkdirSync(path.join(folder, 'server.db.copy.new'));
  expect(await playOn()).toBeGreaterThan(wishes.length / 2);
  await gameServer.restart(() => rmSync(path.join(folder, 'server.db')));

  const bringInLine = () => vi.waitFor(async () => expect(await game.v1API.authoritySync()).toMatchObject({ phase: 'READY' }));
  await bringInLine();
  const inLine = await game.compare(googleSub);
  expect(inLine.saved).toEqual(inLine.onServer);
  const letter = expect.objectContaining({ subject: 'Some recent progress may be lost' });
  expect(await game.v1API.rewardMailList()).toMatchObject({ data: { mails: [letter] } });
  expect(await playOn()).toBeGreaterThan(wishes.length / 2);
  await bringInLine();
  const { saved, onServer } = await game.compare(googleSub);
  expect(saved).toEqual(onServer);
});

test("when the server has lost all its data, it gets the company back from the player's save, unless the player has given it up", async () => {
  // Gives the account the id 7, as an earlier server did, which counted from 1. Today's server would choose another id.
  const signIn = (name: string) => createTokenSigner(gameServer.gameSettings.WL_DEV_SAVE_SECRET).issue(name, 7);
  const { googleSub, call } = await createTestCompany({ ...gameServer, signIn }, supply);
  const loseAll = () => {
    for (const name of readdirSync(folder)) rmSync(path.join(folder, name), { recursive: true });
  };
  await game.signOut();
  expect(await game.enter(googleSub)).toMatchObject({ phase: 'READY' });
  const describe = async () => {
    const { aircraft, employees, economy } = await call('GET /v1/state/sync', {});
    return [aircraft.length, employees.length, economy?.balance, economy?.level];
  };
  const before = await describe();
  await game.signOut();
  await gameServer.restart(loseAll);
  expect(await game.enter(googleSub)).toMatchObject({ switched: false, errorCode: 'AUTHORITATIVE_STATE_MISSING' });
  expect(await game.v1API.ping()).toMatchObject({ data: { user_id: 7 } });
  expect(await game.v1API.importEconomy()).toMatchObject({ ok: true });
  expect(await game.v1API.authoritySync()).toMatchObject({ phase: 'READY' });
  expect(await describe()).toEqual(before);
  const { saved, onServer } = await game.compare(googleSub);
  expect(saved).toEqual(onServer);

  await call('POST /v1/account/reset-game', {});
  // The company was given up on another computer. This computer hasn't heard of that yet, and still uploads backups.
  expect(await game.cloudSaveAPI.triggerUpload()).toMatchObject({ success: true });
  expect(await game.v1API.authoritySync()).toMatchObject({ errorCode: 'COMPANY_GIVEN_UP' });
});
