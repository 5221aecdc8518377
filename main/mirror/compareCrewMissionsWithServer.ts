/** Compares the save's autonomous missions with those that the server runs. */
import type { AiReconcilePlan } from '../../bridge/v1/autonomous.ts';
import type { AiMissionRow } from '../../rules/records/autonomousMissions.ts';
import type { ServerCrewMission } from '../../rules/records/server/autonomousCalls.ts';
import type { LocalIdsByServerId } from './localIdsOfAircraftAndStaff.ts';

/**
 * Works out a plan and changes nothing itself. Each local mission is first paired with a server
 * session, by session id or, failing that, by aircraft. The pairs yield the links, progress and
 * endings to apply. Active sessions that no mission has claimed are then translated to local ids,
 * to be rebuilt where that is possible.
 */
type ComparedMission = Pick<
  AiMissionRow,
  'id' | 'aircraft_own_id' | 'status' | 'elapsed_sec' | 'total_sec' | 'server_session_id'
>;

interface CrewIds {
  readonly aircraft: LocalIdsByServerId;
  readonly employees: LocalIdsByServerId;
}

export const planAiReconcile = (
  rows: readonly ComparedMission[],
  sessions: readonly ServerCrewMission[],
  ids: CrewIds,
): AiReconcilePlan => {
  const taken = new Set(rows.map(({ server_session_id }) => server_session_id));
  /** Finds the server session of a mission whose session id the save lacks, because the server's answer was lost. */
  const adopt = (row: ComparedMission): ServerCrewMission | undefined => {
    // The aircraft is the only clue to a lost session id, so the session must be active and not
    // yet claimed by another mission.
    const adopted = sessions.find(
      ({ session_id, status, aircraft_instance_id }) =>
        status === 'ACTIVE' && !taken.has(session_id) && ids.aircraft.get(aircraft_instance_id) === row.aircraft_own_id,
    );
    // Claiming the session at once keeps a second mission from adopting it, and keeps it out of
    // `serverOnly` below.
    if (adopted) taken.add(adopted.session_id);
    return adopted;
  };
  const pairs = rows.map((row) => {
    const { server_session_id: known, status } = row;
    // A mission with an id is matched by that alone, even if its session has ended. One without an
    // id is matched only while it is active, since an ended mission mustn't claim a running
    // session.
    const session = known
      ? sessions.find(({ session_id }) => session_id === known)
      : status === 'ACTIVE'
        ? adopt(row)
        : undefined;
    return { row, session, localId: row.id };
  });

  const matched = pairs.flatMap(({ session, ...pair }) => (session ? [{ ...pair, session }] : []));
  const active = pairs.filter(({ row }) => row.status === 'ACTIVE');
  const ended = matched.filter(({ row, session }) => row.status === 'ACTIVE' && session.status !== 'ACTIVE');
  // Must come after `pairs`, because adoption adds to `taken`. Otherwise, an adopted session would
  // also be rebuilt as a second mission.
  const serverOnly = sessions.filter(({ session_id, status }) => status === 'ACTIVE' && !taken.has(session_id));
  const crews = serverOnly.map((session) => ({
    sessionId: session.session_id,
    aircraftLocalId: ids.aircraft.get(session.aircraft_instance_id),
    pilotLocalId: ids.employees.get(session.pilot_instance_id),
    copilotLocalId: ids.employees.get(session.copilot_instance_id ?? '') ?? null,
  }));
  // A session needs a known aircraft and pilot to be rebuilt. An unknown copilot merely becomes
  // null, as if there were none.
  const reconstruct = crews.flatMap(({ aircraftLocalId, pilotLocalId, ...crew }) =>
    aircraftLocalId === undefined || pilotLocalId === undefined ? [] : [{ ...crew, aircraftLocalId, pilotLocalId }],
  );

  // The lists overlap on purpose of their use: an active mission without a session is in both
  // `localOnly` and `cleanup`. If its session was cancelled, it is in `statusMismatch` and
  // `cleanup`; if completed, in `statusMismatch` and `completed`.
  return {
    link: matched
      .filter(({ row }) => !row.server_session_id)
      .map(({ localId, session }) => ({ localId, sessionId: session.session_id })),
    updateProgress: matched
      .filter(({ row, session }) => row.elapsed_sec !== session.anchor_elapsed_sec || row.total_sec !== session.total_sec)
      .map(({ localId, session }) => ({
        localId,
        elapsedSec: session.anchor_elapsed_sec,
        totalSec: session.total_sec,
      })),
    statusMismatch: ended.map(({ localId, row, session }) => ({
      localId,
      localStatus: row.status,
      serverStatus: session.status,
    })),
    completed: ended.filter(({ session }) => session.status === 'COMPLETED').map(({ localId }) => localId),
    localOnly: active.filter(({ session }) => !session).map(({ localId }) => localId),
    cleanup: active.filter(({ session }) => !session || session.status === 'CANCELLED').map(({ localId }) => localId),
    serverOnly: serverOnly.map(({ session_id }) => session_id),
    reconstruct,
    unmappable: crews.map(({ sessionId }) => sessionId).filter((id) => !reconstruct.some(({ sessionId }) => sessionId === id)),
  };
};
