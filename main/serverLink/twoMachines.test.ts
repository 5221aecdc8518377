import { mkdirSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import type { PageApis } from '../../bridge/pageApis.ts';
import { publishPageApis } from '../../bridge/publishPageApis.ts';
import { createSimulatedDesktop } from '../../desktop/simulated/simulatedDesktop.ts';
import { startTestGameServer } from '../../gameServer/testGameServer.ts';
import { startProgram } from '../shell/startProgram.ts';

// The sign-in page of this server chooses the first account without asking.
const gameServer = await startTestGameServer({ autoSignIn: true });

/** Starts the game on a computer where nobody has played yet, and signs the player in. */
const startPlaying = async () => {
  const desktop = createSimulatedDesktop();
  const { machine, folders, windows, openedAddresses } = desktop;
  onTestFinished(machine.remove);
  mkdirSync(path.join(folders.application, 'dist', 'main'), { recursive: true });
  writeFileSync(path.join(folders.application, 'dist', 'main', 'bridge.js'), '');
  await startProgram(desktop, { args: [], env: { ...gameServer.gameSettings } });
  const [window] = windows;
  if (!window) throw new Error('NO_WINDOW');
  const page: PageApis = {};
  publishPageApis(page, window.page);
  const { authAPI, v1API, gameStateAPI, cloudSaveAPI, saveAPI, appAPI } = page as Required<PageApis>;
  appAPI.onMissionCheckpointRequested(async () => undefined);

  const login = authAPI.startGoogleLogin('en');
  await vi.waitFor(() => expect(openedAddresses).toHaveLength(1));
  const lastPage = await fetch(openedAddresses[0] ?? '');
  expect(await lastPage.text()).toContain('Login successful.');
  expect(await login).toMatchObject({ success: true, google_sub: 'pilot-one' });
  expect(await v1API.ping()).toMatchObject({ ok: true });
  const reconciled = await authAPI.reconcileAccount('pilot-one', {});

  const close = async () => {
    window.closeByPlayer();
    await vi.waitFor(() => expect(desktop.exitCodes).toEqual([0]));
  };
  return { reconciled, v1API, gameStateAPI, cloudSaveAPI, saveAPI, close };
};

test('a company that was founded on one computer can be continued on another', async () => {
  const first = await startPlaying();
  expect(first.gameStateAPI.newGame({ hubIcao: 'RKSI' })).toEqual({ ok: true });
  expect(await first.v1API.accountNewGame()).toMatchObject({ ok: true });
  await first.gameStateAPI.saveUser({ company_name: 'Loom Air' });
  expect(await first.v1API.authoritySync()).toMatchObject({ phase: 'READY' });
  const company = await first.saveAPI.getSummary();
  const uploading = vi.fn();
  first.cloudSaveAPI.onQuitUploadStart(uploading);
  await first.close();
  expect(uploading).toHaveBeenCalledOnce();

  const second = await startPlaying();
  expect(second.reconciled).toMatchObject({ restored: true });
  expect(await second.v1API.authoritySync()).toMatchObject({ phase: 'READY' });
  expect(await second.saveAPI.getSummary()).toEqual(company);
  await second.close();
});
