/** Checks whether the server's reply to a request is complete enough to be written into the save. */
import { aircraft, company, economy, employee, inventory, movement, roster } from '../../rules/records/server/companyShapes.ts';
import {
  absentOr,
  anyObject,
  either,
  fits,
  listOf,
  nonEmptyText,
  nullOr,
  type Shape,
  shapeWithFields,
} from '../../rules/valueShapes.ts';
import { findCompanyChangingCall } from './changes.ts';
import { replyShapes } from './replyShapes.ts';
import { readCompetitiveContractActionFromPath } from './serverCalls.ts';

const claim = {
  contract: shapeWithFields({ contract_id: nonEmptyText }),
  token: nonEmptyText,
  claimed_aircraft_instance_id: nonEmptyText,
};
const contractReplies = {
  claim: { code: 'CLAIM_RESPONSE_INVALID', shape: shapeWithFields(claim) },
  start: {
    code: 'START_RESPONSE_INVALID',
    shape: shapeWithFields({
      ...claim,
      token_expires_at: nonEmptyText,
      claim_request_id: nonEmptyText,
      started_at: nonEmptyText,
    }),
  },
  abandon: {
    code: 'ABANDON_RESPONSE_INVALID',
    shape: shapeWithFields({ contract_id: nonEmptyText, contract: nullOr(anyObject) }),
  },
} as const satisfies Readonly<Record<string, { readonly code: string; readonly shape: Shape<unknown> }>>;

/** These fields are written into the save whatever the call was. */
const fieldsCheckedInEveryReply: readonly (readonly [name: string, shape: Shape<unknown>, code: string])[] = [
  ['movement', nullOr(movement), 'MOVEMENT_RESPONSE_INVALID'],
  ['aircraft', nullOr(either(aircraft, listOf(aircraft))), 'AIRCRAFT_RESPONSE_INVALID'],
  ['employees', roster, 'EMPLOYEE_RESPONSE_INVALID'],
  ['employee', employee, 'EMPLOYEE_RESPONSE_INVALID'],
  ['economy', nullOr(economy), 'ECONOMY_RESPONSE_INVALID'],
  ['inventory', inventory, 'INVENTORY_RESPONSE_INVALID'],
  ['company', company, 'COMPANY_RESPONSE_INVALID'],
];

/** Throws a code that says what is wrong with the reply. */
export const validateMutationResponse = (path: string, data: unknown): void => {
  if (!fits(anyObject, data) || Object.keys(data).length === 0) throw new Error('AUTHORITATIVE_RESPONSE_REQUIRED');
  const change = findCompanyChangingCall(path);
  const action = readCompetitiveContractActionFromPath(path);
  if (change) {
    if (!fits(replyShapes[change.name], data)) throw new Error(`AUTHORITATIVE_RESPONSE_INVALID:${change.name}`);
  } else if (!action) throw new Error('UNKNOWN_MUTATION_RESPONSE_CONTRACT');
  else if (!fits<unknown>(contractReplies[action].shape, data)) throw new Error(contractReplies[action].code);

  for (const [field, shape, code] of fieldsCheckedInEveryReply) {
    if (!fits(absentOr(shape), data[field])) throw new Error(code);
  }
};
