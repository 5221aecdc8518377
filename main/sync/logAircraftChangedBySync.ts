/**
 * Records in the audit log what a synchronisation changes about the aircraft. A failure here doesn't stop the synchronisation.
 */
import type { Database } from 'better-sqlite3';
import type { ServerAircraft } from '../../rules/records/server/company.ts';
import type { FleetAuditLog } from '../diagnostics/fleetAuditLog.ts';
import { readAircraftLocalIds } from '../mirror/localIdsOfAircraftAndStaff.ts';

const SOURCE = 'main.applyServerSync';

/** To be called before the synchronisation. Returns the function that records which aircraft have changed since. */
export const rememberAircraftBeforeSync = (
  db: Database,
  audit: FleetAuditLog,
): ((servers: readonly ServerAircraft[]) => void) => {
  const attempt = (work: () => void): void => {
    try {
      work();
    } catch (error) {
      console.error('[aircraft-audit] sync projection capture failed', error);
    }
  };
  const before = new Map([...readAircraftLocalIds(db).keys()].map((id) => [id, audit.aircraftLifecycleSnapshot(id)]));
  if (!audit.aircraftAuditRestoreRecorded) {
    audit.aircraftAuditRestoreRecorded = true;
    attempt(() => {
      for (const [id, found] of before) {
        const change = { reason: 'LOCAL_RESTORE', source: SOURCE, before: null, after: found };
        audit.recordAircraftStateChange('AIRCRAFT_LOCAL_RESTORE', change, { aircraft_instance_id: id });
      }
    });
  }
  return (servers) =>
    attempt(() => {
      for (const { instance_id, location_icao, transit_to_icao } of servers) {
        const [old, after] = [before.get(instance_id), audit.aircraftLifecycleSnapshot(instance_id)];
        if (!old || JSON.stringify(old) === JSON.stringify(after)) continue;
        const authoritative_input = {
          parked_icao: location_icao,
          dealer_icao: location_icao,
          transit_to_icao,
          ...(transit_to_icao && { ai_status: 'TRANSIT' }),
        };
        const change = { reason: 'SERVER_SYNC_PROJECTION', source: SOURCE, before: old, after };
        const worker_result = { ok: true, source: 'stateSync' } as const;
        const fields = { aircraft_instance_id: instance_id, authoritative_input, worker_result };
        audit.recordAircraftStateChange('AIRCRAFT_SYNC_PROJECTED', change, fields);
      }
    });
};
