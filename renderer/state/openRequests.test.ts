import { expect, test } from 'vitest';
import type { ServerCallName } from '../../rules/records/server/calls.ts';
import type { RequestJournalEntry } from '../../rules/records/server/result.ts';
import { isWishOpen } from './openRequests.ts';
import { partly } from './testPage.ts';

const open = (endpoint: string, body?: object) =>
  partly<RequestJournalEntry>({ requestId: endpoint, endpoint, ...(body && { body }) });
const requests = [
  open('/v1/aircraft/purchase', { aircraft_type_id: 'SP001', discount_item_id: null }),
  open('/v1/aircraft/sell', { instance_id: 'one' }),
  // Reserved, and never sent.
  open('/v1/aircraft/lease'),
];

test.each<[string, ServerCallName, string | null | undefined, boolean]>([
  ['the same type', 'POST /v1/aircraft/purchase', 'SP001', true],
  ['another type', 'POST /v1/aircraft/purchase', 'SP002', false],
  ['what the server doesn’t know yet', 'POST /v1/aircraft/purchase', null, false],
  ['the same aircraft', 'POST /v1/aircraft/sell', 'one', true],
  ['anything', 'POST /v1/aircraft/sell', undefined, true],
  ['a lease that was only reserved', 'POST /v1/aircraft/lease', 'SP001', false],
  ['the same aircraft, in another way', 'POST /v1/aircraft/return-lease', 'one', false],
])('a wish without an answer holds up %s', (_, call, about, isHeldUp) => {
  expect(isWishOpen({ requests }, call, about)).toBe(isHeldUp);
});
