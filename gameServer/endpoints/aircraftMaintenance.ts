/** Answers the calls about the maintenance of aircraft. */
import type { AircraftMaintenanceCalls } from '../../rules/records/server/aircraftMaintenanceCalls.ts';
import { nonEmptyText, nullIfAbsent } from '../../rules/valueShapes.ts';
import { defineMutation, type EndpointGroup } from '../endpointDefinition.ts';
import { cancelMaintenance, completeMaintenance, startMaintenance } from '../fleet/maintenance.ts';

const session = { session_id: nonEmptyText };

export const aircraftMaintenance: EndpointGroup<AircraftMaintenanceCalls> = {
  'POST /v1/maintenance/start': defineMutation(
    { aircraft_instance_id: nonEmptyText, cost_item_id: nullIfAbsent(nonEmptyText), time_item_id: nullIfAbsent(nonEmptyText) },
    startMaintenance,
  ),
  'POST /v1/maintenance/complete': defineMutation(session, (context, { session_id }) => completeMaintenance(context, session_id)),
  'POST /v1/maintenance/cancel': defineMutation(session, (context, { session_id }) => cancelMaintenance(context, session_id)),
};
