/** The staff: drawing, hiring, seats, training. */
import type { StaffCalls } from '../../rules/records/server/staffCalls.ts';
import { type Area, notBuilt } from '../endpoint.ts';

/**
 * Each call of the staff is bound to the shared notBuilt handler, so none has behaviour of its own
 * here. The keys are method, space and path, checked against Area<StaffCalls>; a call gets its
 * behaviour by a handler in place of notBuilt.
 */
export const staff: Area<StaffCalls> = {
  'GET /v1/employees': notBuilt,
  'GET /v1/employees/pending-contracts': notBuilt,
  'POST /v1/gacha/roll': notBuilt,
  'POST /v1/employees/hire-contract': notBuilt,
  'POST /v1/employees/fire': notBuilt,
  'POST /v1/employees/assign': notBuilt,
  'POST /v1/employees/assign-batch': notBuilt,
  'GET /v1/employees/enhancement-quote': notBuilt,
  'POST /v1/employees/enhance': notBuilt,
  'POST /v1/employees/promote-manual': notBuilt,
  'POST /v1/employees/reroll-skill': notBuilt,
  'POST /v1/employees/convert-card': notBuilt,
  'POST /v1/employees/convert-all-cards': notBuilt,
  'POST /v1/operations/employee-bonus': notBuilt,
};
