/** Answers the calls about the maintenance of aircraft. */
import type { AircraftMaintenanceCalls } from '../../rules/records/server/aircraftMaintenanceCalls.ts';
import { defineMutation, type EndpointGroup } from '../endpointDefinition.ts';
import { cancelMaintenance, completeMaintenance, startMaintenance } from '../fleet/maintenance.ts';
import { nullable, objectWithFields, text } from '../requestValueChecks.ts';

const session = objectWithFields({ session_id: text });

export const aircraftMaintenance: EndpointGroup<AircraftMaintenanceCalls> = {
  'POST /v1/maintenance/start': defineMutation(
    objectWithFields({ aircraft_instance_id: text, cost_item_id: nullable(text), time_item_id: nullable(text) }),
    startMaintenance,
  ),
  'POST /v1/maintenance/complete': defineMutation(session, (context, { session_id }) => completeMaintenance(context, session_id)),
  'POST /v1/maintenance/cancel': defineMutation(session, (context, { session_id }) => cancelMaintenance(context, session_id)),
};
