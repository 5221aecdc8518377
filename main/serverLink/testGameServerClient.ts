/** For tests: creates everything that talks with the game server, for account 7, whose save is in memory. */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { onTestFinished } from 'vitest';
import { createSaveWithSimulatedPage } from '../shell/testSaveWithSimulatedPage.ts';
import { shortenPauses } from '../testClock.ts';
import { createGameServerClient, type GameServerClientServices } from './gameServerClient.ts';
import { createPageNotifications } from './pageNotifications.ts';
import type { RetrySenders } from './retryPendingOperations.ts';

/** Pass `played` from an earlier call to simulate a restart of the program with the same save. */
export const createTestGameServerClient = (
  given: Partial<GameServerClientServices> = {},
  played = createSaveWithSimulatedPage(),
) => {
  const userData = given.userData ?? mkdtempSync(path.join(tmpdir(), 'game-server-'));
  if (!given.userData) onTestFinished(() => rmSync(userData, { recursive: true }));
  const services: GameServerClientServices = {
    onMaintenance: () => undefined,
    notifyClientBelowMinimum: () => undefined,
    authorityStatus: () => ({ phase: 'OFFLINE' }),
    onAuthorityReadFailed: () => undefined,
    ...createPageNotifications(() => undefined),
    ...played,
    // Shortens the pauses before a request is sent again.
    clock: { ...played.clock, after: shortenPauses(30) },
    save: { getSaveDbPath: (name) => path.join(userData, 'save', name), ...played.save },
    userData,
    workerBase: 'http://127.0.0.1:9',
    packaged: true,
    getClientVersion: () => '1.0.0',
    loadAuthData: () => ({ google_sub: 'tester', email: '', save_token: 'token', account_id: 7 }),
    saveAuthData: () => undefined,
    currentSaveToken: () => 'token',
    ownership: { ownsCanonicalSave: () => true },
    applyMutation: () => undefined,
    restoreMissionCrew: () => undefined,
    ...given,
  };
  const gameServer = createGameServerClient(services);
  gameServer.onPageReady();
  return { services, ...played, ...gameServer, gameServer };
};

/** Lets a test leave out the functions for types of operations that it doesn't use. */
export const castPartialRetrySenders = (senders: Partial<RetrySenders>): RetrySenders => senders as RetrySenders;
