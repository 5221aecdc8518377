/**
 * Applies the game server's messages to the list of other players in the air, and decides when the others can see this player.
 */
import type { LivePosition, LiveProfile, LiveServerFrame, LiveUser } from '../records/messagesAboutOtherPlayers.ts';
import type { ActiveMission, MissionPhase } from '../records/mission.ts';
import { isMissionTravelLocked } from './restrictionsDuringMission.ts';

export interface LiveUsers {
  /** The sequence number of the newest message that was applied. Messages with a smaller number are ignored. */
  readonly cursor: number;
  readonly users: Readonly<Record<number, LiveUser>>;
}

export const noLiveUsers: LiveUsers = { cursor: 0, users: {} };

type Stamp = Pick<LivePosition, 'updated_at' | 'revision'>;

const isNewer = (next: Stamp, current: Stamp): boolean =>
  next.updated_at > current.updated_at || (next.updated_at === current.updated_at && next.revision > current.revision);

const applyProfile = (user: LiveUser, { updated_at: _, ...profile }: LiveProfile): LiveUser =>
  profile.profile_revision > user.profile_revision ? { ...user, ...profile } : user;

const applyPosition = (user: LiveUser, position: LivePosition): LiveUser =>
  isNewer(position, user) ? { ...user, ...position } : user;

/** Applies one message from the server. Returns `known` itself when the message is outdated. */
export const applyLiveUserMessage = (known: LiveUsers, frame: LiveServerFrame): LiveUsers => {
  if (frame.kind === 'live_user_removed') {
    const { [frame.user_id]: user, ...others } = known.users;
    return user && isNewer(frame, user) ? { ...known, users: others } : known;
  }
  const { cursor, self_user_id: self } = frame;
  if (cursor < known.cursor) return known;
  const isOther = ({ user_id }: { readonly user_id: number }): boolean => user_id !== self;
  if (frame.kind === 'live_users_snapshot') {
    return { cursor, users: Object.fromEntries(frame.users.filter(isOther).map((user) => [user.user_id, user])) };
  }
  const users: Record<number, LiveUser> = { ...known.users };
  const profiles = new Map(frame.profiles.filter(isOther).map((profile) => [profile.user_id, profile]));
  for (const [id, profile] of profiles) {
    const user = users[id];
    if (user) users[id] = applyProfile(user, profile);
  }
  for (const position of frame.positions.filter(isOther)) {
    const [user, profile] = [users[position.user_id], profiles.get(position.user_id)];
    // A player who isn't in the list yet is only added if the message also contains the profile.
    if (user) users[position.user_id] = applyPosition(user, position);
    else if (profile) users[position.user_id] = { ...profile, ...position };
  }
  return { cursor, users };
};

/** Whether other players see this player on the map: only during a mission, and on a contract only once it has started. */
export const shouldSharePlayerLivePosition = (
  isServerReady: boolean,
  mission: ActiveMission | null,
  phase: MissionPhase,
): boolean => isServerReady && isMissionTravelLocked(mission, phase);
