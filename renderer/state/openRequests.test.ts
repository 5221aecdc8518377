/*
 * Checks `isWishOpen` against a fixed list of three unanswered requests. The list is passed in
 * directly, so the store is never filled and the cases can't affect each other. Each row names a
 * call and what the wish is about, and says whether the wish counts as open.
 */
import { expect, test } from 'vitest';
import type { RequestJournalEntry } from '../../rules/records/server/callResult.ts';
import type { ServerCallName } from '../../rules/records/server/calls.ts';
import { isWishOpen } from './openRequests.ts';
import { castPartialObject } from './testStoresFilledFromSave.ts';

const open = (endpoint: string, body?: object) =>
  castPartialObject<RequestJournalEntry>({ requestId: endpoint, endpoint, ...(body && { body }) });
/**
 * The purchase body contains a null. A plain search of its values for a null `about` would find
 * it, so the row with null expects false only because `isWishOpen` rules out null before it
 * searches.
 */
const requests = [
  open('/v1/aircraft/purchase', { aircraft_type_id: 'SP001', discount_item_id: null }),
  open('/v1/aircraft/sell', { instance_id: 'one' }),
  // A request that was prepared but never sent has no body.
  open('/v1/aircraft/lease'),
];

test.each<[string, ServerCallName, string | null | undefined, boolean]>([
  ["the same type can't be bought again", 'POST /v1/aircraft/purchase', 'SP001', true],
  ['another type can be bought', 'POST /v1/aircraft/purchase', 'SP002', false],
  ["an aircraft without an id on the server isn't blocked", 'POST /v1/aircraft/purchase', null, false],
  ["the same aircraft can't be sold again", 'POST /v1/aircraft/sell', 'one', true],
  ['if no aircraft is named, any open sale blocks the next sale', 'POST /v1/aircraft/sell', undefined, true],
  ['a lease that was prepared but never sent blocks nothing', 'POST /v1/aircraft/lease', 'SP001', false],
  ['the same aircraft can still be returned to its owner', 'POST /v1/aircraft/return-lease', 'one', false],
])('the player can repeat a wish only after the server has answered it (example: %s)', (_, call, about, isHeldUp) => {
  expect(isWishOpen({ requests }, call, about)).toBe(isHeldUp);
});
