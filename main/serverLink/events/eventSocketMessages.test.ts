import { expect, test } from 'vitest';
import { parseGlobalEvent, parseLiveFlightDetails, parseLiveServerFrame } from './eventSocketMessages.ts';

const event = { schema_version: 1, event_id: 'e', occurred_at: 'now', type: 'world_event_ended', payload: null };
const { payload, ...silent } = event;

test.each([
  ['that is valid', event, true],
  ['without a payload', silent, false],
  ['of a later schema', { ...event, schema_version: 2 }, false],
  ['of an unknown type', { ...event, type: 'toString' }, false],
  ['in a list', [event], false],
])('only a valid event from the server is accepted (an event %s)', (_, frame, isTaken) => {
  expect(parseGlobalEvent(JSON.stringify(frame))).toEqual(isTaken ? frame : null);
});

const copilot = { name: 'Aria', grade: 'SR', level: 3 };
const details = { source: 'general', captain_level: 1, mission_type: 'PAX', listed_reward: null, copilot };
const position = { user_id: 5, latitude: 1, longitude: 2, heading: 359.9, aircraft_name: null, updated_at: 1, revision: 2 };
const company = { company_name: null, captain_name: 'Mina', profile_revision: 3 };
const told = { reputation: null, hub_icao: null, route: null, details: null };
const snapshot = (changes: object) => ({
  kind: 'live_users_snapshot',
  self_user_id: 1,
  cursor: 9,
  users: [{ ...position, ...company, ...changes }],
});
const delta = (changes: object) => ({
  kind: 'live_users_delta',
  self_user_id: 1,
  cursor: 9,
  positions: [],
  profiles: [{ ...company, user_id: 5, aircraft_name: null, updated_at: 1, ...changes }],
});

test("fields that the server omits from another player's data become null, and unknown fields are removed", () => {
  const frame = JSON.stringify(snapshot({ email: 'a@b.c', details: { ...details, token: 'x' } }));
  expect(parseLiveServerFrame(frame)).toEqual(snapshot({ ...told, details }));
});

test('control characters that would reverse the text around them are removed from the names of other players', () => {
  const named = (sign: string) => ({
    company_name: `${sign}Blue`,
    captain_name: `${sign}Mina`,
    aircraft_name: `${sign}Kestrel`,
    details: { ...details, copilot: { ...copilot, name: `${sign}Aria` } },
  });
  const frame = parseLiveServerFrame(JSON.stringify(snapshot(named('\u202E'))));
  expect(frame).toEqual(snapshot({ ...told, ...named('') }));
});

test.each([
  ['a heading of 360', snapshot({ heading: 360 })],
  ['a position off the map', snapshot({ latitude: 90.1 })],
  ['a missing company name', delta({ company_name: undefined })],
  ['a reputation of 101', delta({ reputation: 101 })],
  ['a route without an end', delta({ route: { dep_icao: 'RKSI' } })],
  ['wrong details', delta({ details: { ...details, copilot: { ...copilot, level: 0 } } })],
  ['an unknown kind', { ...delta({}), kind: 'chat' }],
  ['a missing list', { ...delta({}), profiles: {} }],
])('one fault in a message about other players makes the program refuse the whole message (fault: %s)', (_, frame) =>
  expect(parseLiveServerFrame(JSON.stringify(frame))).toBeNull(),
);

test.each([{ name: ' ' }, { name: 'x'.repeat(161) }, { grade: 'UR' }, { enhancement_tier: 5 }, { enhancement_tier: null }])(
  'the details of a flight are refused if the copilot has the invalid data %o',
  (changes) => {
    expect(parseLiveFlightDetails(details)).toEqual(details);
    expect(parseLiveFlightDetails({ ...details, copilot: { ...copilot, ...changes } })).toBeNull();
  },
);
