import { expect, test } from 'vitest';
import { parseGlobalEvent, parseLiveFlightDetails, parseLiveServerFrame } from './liveFrames.ts';

const event = { schema_version: 1, event_id: 'e', occurred_at: 'now', type: 'world_event_ended', payload: null };
const { payload, ...silent } = event;

test.each([
  ['as it should be', event, true],
  ['without a payload', silent, false],
  ['of a later schema', { ...event, schema_version: 2 }, false],
  ['of an unknown type', { ...event, type: 'toString' }, false],
  ['in a list', [event], false],
])('an event %s', (_, frame, isTaken) => {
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

test('what the server does not tell of a player is null, and what nobody asked for is dropped', () => {
  const frame = JSON.stringify(snapshot({ email: 'a@b.c', details: { ...details, token: 'x' } }));
  expect(parseLiveServerFrame(frame)).toEqual(snapshot({ ...told, details }));
});

test('no name that a player sends turns the text around it about', () => {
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
  ['a full turn', snapshot({ heading: 360 })],
  ['a place off the map', snapshot({ latitude: 90.1 })],
  ['no company name', delta({ company_name: undefined })],
  ['a reputation of 101', delta({ reputation: 101 })],
  ['a route without an end', delta({ route: { dep_icao: 'RKSI' } })],
  ['wrong details', delta({ details: { ...details, copilot: { ...copilot, level: 0 } } })],
  ['another kind', { ...delta({}), kind: 'chat' }],
  ['no list', { ...delta({}), profiles: {} }],
])('one entry with %s spoils its frame', (_, frame) => expect(parseLiveServerFrame(JSON.stringify(frame))).toBeNull());

test.each([{ name: ' ' }, { name: 'x'.repeat(161) }, { grade: 'UR' }, { enhancement_tier: 5 }, { enhancement_tier: null }])(
  'a copilot with %o is refused',
  (changes) => {
    expect(parseLiveFlightDetails(details)).toEqual(details);
    expect(parseLiveFlightDetails({ ...details, copilot: { ...copilot, ...changes } })).toBeNull();
  },
);
