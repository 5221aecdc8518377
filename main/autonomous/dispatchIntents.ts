/** An idle aircraft whose countdown is over is about to take off: the start is on its way to the server. */
import type { Database } from 'better-sqlite3';

/** Calls the take-off back. False when it can't be: it has been sent, or the aircraft does something else by now. */
export const releaseAiDispatchIntent = (
  db: Database,
  aircraftId: number,
  expectedCountdown: string | null,
  isStartPending: boolean,
): boolean => {
  if (expectedCountdown === null || isStartPending) return false;
  const { changes } = db
    .prepare(
      `UPDATE owned_aircraft SET dispatch_countdown_until = NULL
       WHERE id = ? AND ai_status = 'IDLE' AND dispatch_countdown_until = ?
         AND NOT EXISTS (SELECT 1 FROM ai_missions WHERE aircraft_own_id = owned_aircraft.id AND status = 'ACTIVE')`,
    )
    .run(aircraftId, expectedCountdown);
  return changes === 1;
};
