/** For tests: a save that is connected to a running game server, with the same company on both sides. */
import type { EndpointContext } from '../../gameServer/endpointDefinition.ts';
import { createTestCompany } from '../../gameServer/testCompany.ts';
import type { TestGameServer } from '../../gameServer/testGameServer.ts';
import type { ServerMs } from '../../rules/times.ts';
import { systemClock } from '../clock.ts';
import { INITIAL_AUTHORITY_STATUS } from '../mirror/authorityStateMachine.ts';
import { createMirror } from '../mirror/mirror.ts';
import type { GameServerClientServices } from '../serverLink/gameServerClient.ts';
import { createTestGameServerClient } from '../serverLink/testGameServerClient.ts';
import { createSaveWithSimulatedPage } from '../shell/testSaveWithSimulatedPage.ts';
import { createMoneyUpdateFromServer } from './moneyUpdateFromServer.ts';
import { createStaffUpdateFromServer } from './staffUpdateFromServer.ts';
import { describeSavedCompany, describeServerCompany } from './testCompanyDescriptions.ts';
import { createServerStateWriter } from './writeServerStateIntoSave.ts';

interface Connection {
  /** The address of the game server, such as "http://127.0.0.1:4000". */
  readonly address: string;
  readonly token: string;
  /** Returns the server's time. */
  readonly now?: () => ServerMs;
}

export const createTestSaveWithServer = (
  { address, token, now = () => Date.now() as ServerMs }: Connection,
  given: Partial<GameServerClientServices> = {},
) => {
  const played = createSaveWithSimulatedPage();
  const { gameState: db } = played;
  const shared = { ...played, clock: { ...systemClock, now, serverNow: now, hearServerTime: () => undefined } };
  const mirror = createMirror({ ...shared, pendingRequests: () => server.requestJournal.pending() });
  const server = createTestGameServerClient(
    {
      workerBase: address,
      currentSaveToken: () => token,
      applyMutation: mirror.commitTrustedMovementResponse,
      restoreMissionCrew: mirror.restoreMissionCrew,
      ...given,
    },
    played,
  );
  const { gameServer } = server;
  const authority = {
    authorityStatus: () => ({ ...INITIAL_AUTHORITY_STATUS, phase: 'READY' as const }),
    pushAuthority: () => undefined,
  };
  const { applyServerSync } = createServerStateWriter({ ...shared, ...authority, ...mirror });
  const readServer = async () => {
    const [state, missions] = [await server.v1Caller.get('stateSync'), await server.v1Caller.get('aiMissionList')];
    if (!state.ok || !missions.ok) throw new Error('NO_STATE');
    return { state: state.data, sessions: missions.data.sessions };
  };
  return {
    ...server,
    ...mirror,
    ...shared,
    shared,
    mirror,
    authority,
    ownership: { ownsCanonicalSave: () => true },
    /** Reads the staff from the server again, and writes it into the save. */
    updateStaff: createStaffUpdateFromServer({ ...played, ...shared, ...gameServer, ...mirror }),
    /** Reads the money from the server again, and writes it into the save. */
    updateMoney: createMoneyUpdateFromServer({ ...shared, ...authority, ...gameServer, ...mirror }),
    readServer,
    /** Writes the server's whole state into the save. */
    takeOver: async () => {
      db.exec('INSERT OR IGNORE INTO user_status (id) VALUES (1)');
      applyServerSync((await readServer()).state);
    },
    /** Returns the company as the save has it, and as the server has it. Both should be equal. */
    compare: async () => {
      const { state, sessions } = await readServer();
      return { saved: describeSavedCompany(db), onServer: describeServerCompany(state, sessions) };
    },
  };
};

/** Creates a new company at Incheon on the server, and a save that contains the same company. */
export const openTestCompany = async (gameServer: TestGameServer, prepare?: (turn: EndpointContext) => void) => {
  const { address, now } = gameServer;
  const company = await createTestCompany(gameServer, prepare);
  const testSave = createTestSaveWithServer({ address, token: company.token, now });
  await testSave.takeOver();
  return { ...company, ...testSave };
};
