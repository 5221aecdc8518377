/** Answers the calls about the maintenance of aircraft. */
import type { MaintenanceCalls } from '../../rules/records/server/maintenanceCalls.ts';
import { fields, nullable, text } from '../checks.ts';
import { type EndpointGroup, mutation } from '../endpoint.ts';
import { cancelMaintenance, completeMaintenance, startMaintenance } from '../fleet/maintenance.ts';

const session = fields({ session_id: text });

export const maintenance: EndpointGroup<MaintenanceCalls> = {
  'POST /v1/maintenance/start': mutation(
    fields({ aircraft_instance_id: text, cost_item_id: nullable(text), time_item_id: nullable(text) }),
    startMaintenance,
  ),
  'POST /v1/maintenance/complete': mutation(session, (turn, { session_id }) => completeMaintenance(turn, session_id)),
  'POST /v1/maintenance/cancel': mutation(session, (turn, { session_id }) => cancelMaintenance(turn, session_id)),
};
