/** Compares the aircraft in the save with those on the server, and stores the server's ids that the save lacks. */
import type { Database } from 'better-sqlite3';
import type { LocalAndServerAircraftId } from '../../bridge/v1/syncWithServer.ts';
import type { OwnedAircraftRow } from '../../rules/records/aircraft.ts';
import type { ServerAircraft } from '../../rules/records/server/company.ts';

type LocalAircraft = Pick<OwnedAircraftRow, 'id' | 'server_instance_id'>;

interface AircraftMatching {
  readonly matched: readonly LocalAndServerAircraftId[];
  readonly missingLocally: readonly ServerAircraft[];
  /** The aircraft whose `server_instance_id` the server doesn't list. */
  readonly notOwnedByServer: readonly LocalAircraft[];
  readonly unmapped: readonly LocalAircraft[];
}

export const reconcileAircraft = (servers: readonly ServerAircraft[], localRows: readonly LocalAircraft[]): AircraftMatching => {
  // An aircraft that already has a row isn't matched to another one, even if its `local_id` names that other row.
  const claimed = new Set(localRows.map(({ server_instance_id }) => server_instance_id));
  const matched: LocalAndServerAircraftId[] = [];
  const left = localRows.filter(({ id, server_instance_id: known }) => {
    const server = servers.find(({ instance_id, local_id }) =>
      known ? instance_id === known : local_id === id && !claimed.has(instance_id),
    );
    if (!server) return true;
    claimed.add(server.instance_id);
    matched.push({ localId: id, instanceId: server.instance_id });
    return false;
  });
  return {
    matched,
    missingLocally: servers.filter(({ instance_id }) => !claimed.has(instance_id)),
    notOwnedByServer: left.filter(({ server_instance_id }) => server_instance_id),
    unmapped: left.filter(({ server_instance_id }) => !server_instance_id),
  };
};

/** Stores the server's ids of these aircraft, all or none. The caller must tell the page about the new ids. */
export const applyAircraftMapping = (db: Database, updates: readonly LocalAndServerAircraftId[]): void => {
  const link = db.prepare('UPDATE owned_aircraft SET server_instance_id = @instanceId WHERE id = @localId');
  db.transaction(() => {
    for (const update of updates) link.run(update);
  })();
};
