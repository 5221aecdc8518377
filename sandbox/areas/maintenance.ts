/** The workshop. */
import type { MaintenanceCalls } from '../../rules/records/server/maintenanceCalls.ts';
import { type Area, notBuilt } from '../endpoint.ts';

export const maintenance: Area<MaintenanceCalls> = {
  'POST /v1/maintenance/start': notBuilt,
  'POST /v1/maintenance/complete': notBuilt,
  'POST /v1/maintenance/cancel': notBuilt,
};
