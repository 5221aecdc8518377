/** For tests: a save in memory, and a page that reads and writes it through the same channels as the real page. */
import path from 'node:path';
import Sqlite from 'better-sqlite3';
import { vi } from 'vitest';
import type { PageCallHandlers } from '../../bridge/pageApis.ts';
import type { DesktopWindow, PageCallWithWindow } from '../../desktop/desktop.ts';
import { createReferenceQueries } from '../../reference/referenceQueries.ts';
import { createRequestContext } from '../accountAndSaveOfRequest.ts';
import { createSavedCrewMissionHandlers } from '../autonomous/savedCrewMissions.ts';
import { createSilentDiagnostics } from '../diagnostics/testDiagnostics.ts';
import { createPlayerMissionHandlers, type PlayerMissionServices } from '../flight/playerMission.ts';
import { registerHandlers } from '../handlers.ts';
import { createCrewChangeRunner } from '../save/channels/crewChangeRunner.ts';
import { createMissionCrewCoordinator } from '../save/crewChangeQueue.ts';
import { createSaveHandlers, type SaveServices } from '../save/handlers.ts';
import { createMailbox } from '../save/mailbox/mailbox.ts';
import { tableDefinitionsOfEmptySave } from '../save/schema/emptySaves.ts';
import { ensureUserStatusSchema } from '../save/schema/playerAndCompanyColumns.ts';
import { upgradeFlightLog } from '../save/upgradeFlightLog.ts';
import { upgradeGameState } from '../save/upgradeGameState.ts';
import type { SharedServices } from '../services/sharedServices.ts';
import { createManualClock } from '../testClock.ts';

export const createSaveWithSimulatedPage = (others: Partial<SaveServices & PlayerMissionServices> = {}) => {
  // Each save has reference databases of its own, so that a test doesn't see the databases that another test has opened.
  const reference = createReferenceQueries(path.join(import.meta.dirname, '..', '..', 'DB'));
  const gameState = new Sqlite(':memory:');
  gameState.exec(tableDefinitionsOfEmptySave['game_state.db']);
  ensureUserStatusSchema(gameState);
  upgradeGameState(gameState, reference.getMasterEmployeesDb, new Date());
  const flightLog = new Sqlite(':memory:');
  flightLog.exec(tableDefinitionsOfEmptySave['flight_log.db']);
  upgradeFlightLog(flightLog);
  const save = { getGameStateDb: () => gameState, getFlightLogDb: () => flightLog };
  const clock = createManualClock();
  let account: string | null = 'account:7';
  const requestContext = createRequestContext(() => account);
  const missionCrewCoordinator = createMissionCrewCoordinator();
  const pushToWindow = vi.fn();
  const shared = {
    save,
    reference,
    mailbox: createMailbox({ save, reference, pushToWindow }),
    requestContext,
    diagnostics: createSilentDiagnostics(),
    pushToWindow,
    clock,
  } satisfies SharedServices;
  const services = {
    maintenanceWritesFrozen: () => false,
    accountRequests: () => [],
    discardEndedCheckRideAcceptances: () => undefined,
    ownsCanonicalSave: () => false,
    reconciledAccountContext: () => null,
    japaneseName: shared.mailbox.emailEmployeeJapaneseName,
    ...shared,
    missionCrewCoordinator,
    runCrewLocalWrite: createCrewChangeRunner(requestContext, missionCrewCoordinator),
    ...others,
  };
  const handlers = {
    ...createSaveHandlers(services),
    ...createPlayerMissionHandlers(services),
    ...createSavedCrewMissionHandlers(shared),
  };
  const answer = registerHandlers(handlers as unknown as PageCallHandlers, shared);

  return {
    ...shared,
    gameState,
    flightLog,
    missionCrewCoordinator,
    signIn: (scope: string | null) => {
      account = scope;
    },
    request: (channel: keyof typeof handlers, ...args: unknown[]) => answer(pageCall('request', channel, args)),
    /** Calls a synchronous channel, which blocks the real page until the answer comes. */
    sync: (channel: keyof typeof handlers, ...args: unknown[]) => answer(pageCall('sync', channel, args)),
    read: (sql: string): unknown => gameState.prepare(sql).all(),
  };
};

const pageCall = (kind: PageCallWithWindow['kind'], channel: string, args: unknown[]): PageCallWithWindow => ({
  kind,
  channel,
  args,
  window: {} as DesktopWindow,
});
