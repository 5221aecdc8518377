/** For tests: the program beside a running game server, with the same company on both sides. */
import { vi } from 'vitest';
import { createPlayedSave } from '../save/channels/playedSave.ts';
import { createMailbox } from '../save/mailbox/mailbox.ts';
import type { GameServerServices } from '../server/gameServer.ts';
import { createTestGameServer } from '../server/testGameServer.ts';
import { applyAircraftMirror } from './aircraftMirror.ts';
import { createAuthorityMirror } from './authorityMirror.ts';
import { describeSavedCompany, describeServerCompany } from './comparedCompany.ts';
import { applyEmployeeMirror } from './employeeMirror.ts';
import { createAuthorityHandlers } from './handlers.ts';
import { removeAircraft } from './leaseReturn.ts';
import { readAircraftLocalIds, readEmployeeLocalIds } from './localIds.ts';
import { applyMirrorRow } from './mirrorRows.ts';
import { commitMovementProjection, setHub } from './movementCommit.ts';
import { applyInventoryMirror, applyVisitedMirror } from './possessions.ts';
import { planServerMirror } from './serverState.ts';

interface Connection {
  /** Such as "http://127.0.0.1:4000". */
  readonly address: string;
  readonly token: string;
  /** The server's time. */
  readonly now?: () => number;
}

export const createTestAuthority = ({ address, token, now = Date.now }: Connection, given: Partial<GameServerServices> = {}) => {
  const played = createPlayedSave();
  const { gameState: db, reference } = played;
  const pushToWindow = vi.fn();
  const save = { getGameStateDb: () => db };
  const mirror = createAuthorityMirror({
    ...{ save, reference, pushToWindow, requestContext: played.requestContext, clock: { now } },
    mailbox: createMailbox({ save, reference, pushToWindow }),
    pendingRequests: () => server.requestJournal.pending(),
  });
  const server = createTestGameServer(
    {
      workerBase: address,
      currentSaveToken: () => token,
      applyMutation: mirror.commitTrustedMovementResponse,
      restoreMissionCrew: mirror.restoreMissionCrew,
      ...given,
    },
    played,
  );
  const handlers = createAuthorityHandlers({
    ...{ ...server, ...mirror, save, reference, clock: { now } },
    ...{ requestContext: played.requestContext, missionCrewCoordinator: played.missionCrewCoordinator },
    diagnostics: server.services.diagnostics,
    authorityStatus: () => ({ phase: 'READY' }),
    ownsCanonicalSave: () => true,
    onRewardEvents: () => undefined,
  });
  const readServer = async () => {
    const [state, missions] = [await server.v1Caller.get('stateSync'), await server.v1Caller.get('aiMissionList')];
    if (!state.ok || !missions.ok) throw new Error('NO_STATE');
    return { state: state.data, sessions: missions.data.sessions };
  };
  return {
    ...{ ...played, ...server, ...mirror, handlers, pushToWindow },
    readServer,
    /** Brings the save in line, all at once. */
    takeOver: async () => {
      const { state } = await readServer();
      const services = { reference, now: now() };
      db.transaction(() => {
        db.exec('INSERT OR IGNORE INTO user_status (id) VALUES (1)');
        applyAircraftMirror(db, services, state.aircraft);
        applyEmployeeMirror(db, services, state.employees, true);
        const { userStatus, hubIcao } = planServerMirror(state);
        applyMirrorRow(db, 'user_status', 1, userStatus);
        setHub(db, hubIcao);
        applyInventoryMirror(db, state.inventory, state.server_time);
        applyVisitedMirror(db, state.visited_airports);
        const isOwned = (known: readonly { readonly instance_id: string }[]) => (id: string) =>
          known.some(({ instance_id }) => instance_id === id);
        const ownsAircraft = isOwned(state.aircraft);
        const employs = isOwned(state.employees);
        for (const [id, localId] of readAircraftLocalIds(db)) if (!ownsAircraft(id)) removeAircraft(db, localId);
        for (const [id, localId] of readEmployeeLocalIds(db)) {
          if (!employs(id)) db.prepare('DELETE FROM hired_employees WHERE hired_id = ?').run(localId);
        }
        commitMovementProjection(db, { aircraft: state.aircraft }, now());
      })();
    },
    /** Both should be equal. */
    compare: async () => {
      const { state, sessions } = await readServer();
      return { saved: describeSavedCompany(db), onServer: describeServerCompany(state, sessions) };
    },
  };
};
