/** Ends the player's order to return an aircraft to the hub after its mission, if the mission has ended at the hub anyway. */
import type { Database } from 'better-sqlite3';
import type { PartialServerAircraft } from '../../rules/records/server/company.ts';

/** Ends the order if the aircraft is at the hub. Returns false when it is elsewhere, or already has something else to do. */
export const finishReservedAiHubReturnAtHub = (
  db: Database,
  aircraftId: number,
  hubIcao: string,
  server: PartialServerAircraft | undefined,
  onFinished?: (aircraftId: number) => void,
): boolean => {
  const isHome =
    server?.location_icao === hubIcao && server.transit_to_icao === null && server.maintenance_status !== 'IN_MAINTENANCE';
  if (!isHome) return false;
  return db.transaction(() => {
    const { changes } = db
      .prepare(
        `UPDATE owned_aircraft SET hub_move_reserved = 0, hub_move_eta = NULL, dispatch_countdown_until = NULL,
           ai_status = CASE WHEN remaining_life_hours <= 0 THEN 'GROUNDED' ELSE 'AWAITING_APPROVAL' END
         WHERE id = ? AND server_instance_id = ? AND parked_icao = ? AND hub_move_reserved = 1
           AND ai_status IN ('ON_MISSION_AI', 'AWAITING_APPROVAL') AND COALESCE(transit_to_icao, '') = '' AND status <> '정비중'
           AND NOT EXISTS (SELECT 1 FROM ai_missions WHERE aircraft_own_id = owned_aircraft.id AND status = 'ACTIVE')`,
      )
      .run(aircraftId, server.instance_id, hubIcao);
    if (changes !== 1) return false;
    onFinished?.(aircraftId);
    return true;
  })();
};
