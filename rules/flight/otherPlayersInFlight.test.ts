/*
 * Checks how messages from the server change the list of other players, and when this player is
 * shown to them. The builders make complete records with the same default stamps, so each case
 * names only what differs. Each message is applied to a fresh list that holds just player 2 at
 * cursor 7.
 */
import { expect, test } from 'vitest';
import type { LivePosition, LiveProfile, LiveServerFrame, LiveUser } from '../records/messagesAboutOtherPlayers.ts';
import type { ActiveMission } from '../records/mission.ts';
import { applyLiveUserMessage, shouldSharePlayerLivePosition } from './otherPlayersInFlight.ts';

const SELF = 1;

/**
 * Time 100 and revision 5 are the stamp that the cases below go past or fall short of. The time is
 * compared first, and the revision only decides between equal times.
 */
const position = (user_id: number, part: Partial<LivePosition> = {}): LivePosition => ({
  user_id,
  latitude: 10,
  longitude: 20,
  heading: 90,
  aircraft_name: 'C172',
  updated_at: 100,
  revision: 5,
  ...part,
});
const profile = (user_id: number, part: Partial<LiveProfile> = {}): LiveProfile => ({
  user_id,
  reputation: 50,
  hub_icao: 'RKPU',
  company_name: 'Blue',
  captain_name: 'Kim',
  aircraft_name: 'C172',
  route: null,
  details: null,
  updated_at: 100,
  profile_revision: 5,
  ...part,
});
/**
 * The position is spread last, as in the code under test, so its `updated_at` and `aircraft_name`
 * win over those of the profile.
 */
const user = (id: number, part: Partial<LiveUser> = {}): LiveUser => ({ ...profile(id), ...position(id), ...part });
/**
 * The default cursor equals the known one, and such a message is still applied: only a smaller
 * cursor is ignored.
 */
const delta = (profiles: readonly LiveProfile[], positions: readonly LivePosition[], cursor = 7): LiveServerFrame => ({
  kind: 'live_users_delta',
  self_user_id: SELF,
  cursor,
  profiles,
  positions,
});
const snapshot = (cursor: number, ...users: readonly LiveUser[]): LiveServerFrame => ({
  kind: 'live_users_snapshot',
  self_user_id: SELF,
  cursor,
  users,
});
/**
 * A removal has no cursor. It is judged by its stamp alone and leaves the known cursor at 7.
 */
const removal = (updated_at: number, revision: number): LiveServerFrame => ({
  kind: 'live_user_removed',
  user_id: 2,
  updated_at,
  revision,
});

// An ignored message leaves the cursor at 7, while an applied one moves it even if no player
// changes, as with the position of unknown player 3. The profile stamped 999 must not pass that
// time on to the user: `updated_at` there belongs to the position, and later positions with a
// smaller time would be dropped.
test.each<[string, LiveServerFrame, cursor: number, users: readonly LiveUser[]]>([
  ['a full list replaces everybody but the player', snapshot(7, user(3), user(SELF)), 7, [user(3)]],
  ['an older list changes nobody', snapshot(5, user(3)), 7, [user(2)]],
  ['an older change changes nobody', delta([], [position(2, { revision: 9 })], 6), 7, [user(2)]],
  ['the position of an unknown player shows nobody', delta([], [position(3)], 8), 8, [user(2)]],
  [
    'a position with a profile shows a new player, in the aircraft that the position names',
    delta([profile(3)], [position(3, { aircraft_name: 'A320' })], 8),
    8,
    [user(2), user(3, { aircraft_name: 'A320' })],
  ],
  ['the player never appears among the others', delta([profile(SELF)], [position(SELF)]), 7, [user(2)]],
  ['a profile of the same revision changes nothing', delta([profile(2, { company_name: 'Red' })], []), 7, [user(2)]],
  [
    'a newer profile leaves the position as it is',
    delta([profile(2, { company_name: 'Red', profile_revision: 6, updated_at: 999 })], []),
    7,
    [user(2, { company_name: 'Red', profile_revision: 6 })],
  ],
  ['a later revision of the same time moves a player', delta([], [position(2, { revision: 6 })]), 7, [user(2, { revision: 6 })]],
  [
    'an earlier time changes nothing, whatever its revision',
    delta([], [position(2, { updated_at: 99, revision: 9 })]),
    7,
    [user(2)],
  ],
  ["a removal that isn't newer than the position changes nothing", removal(100, 5), 7, [user(2)]],
  ['a newer removal takes a player off the map', removal(101, 1), 7, []],
])("the server's messages update the other players on the map: %s", (_rule, frame, cursor, users) => {
  const after = applyLiveUserMessage({ cursor: 7, users: { 2: user(2) } }, frame);
  expect(after).toEqual({ cursor, users: Object.fromEntries(users.map((each) => [each.user_id, each])) });
});

/**
 * The cast lets a mission stand with just the two fields that these cases vary.
 */
const contract = (competitiveStartedAt: string | null) => ({ isCompetitive: true, competitiveStartedAt }) as ActiveMission;

// IDLE occurs with both results, so the phase alone doesn't decide. A server that isn't ready
// hides the player even in flight.
test.each([
  ['an ordinary mission', true, {} as ActiveMission, 'IDLE', true],
  ['no mission', true, null, 'IDLE', false],
  ['a completed mission', true, {} as ActiveMission, 'COMPLETED', false],
  ['a claimed contract', true, contract(null), 'IDLE', false],
  ['a contract that has started', true, contract('2026-01-01'), 'IN_FLIGHT', true],
  ["a mission while the server isn't ready", false, {} as ActiveMission, 'IN_FLIGHT', false],
] as const)(
  'the map shows a player to other players only during a mission (the player has %s, shown: %s)',
  (_what, isServerReady, mission, phase, expected) => {
    expect(shouldSharePlayerLivePosition(isServerReady, mission, phase)).toBe(expected);
  },
);
