/** Sends the server the names of the player and the company, and the figures for the leaderboard. */

import type { LeaderboardCategory, LeaderboardSubmission } from '../../bridge/leaderboard.ts';
import type { ServerReply } from '../../bridge/nameAndLeaderboardRequests.ts';

interface Profile {
  readonly googleSub: string;
  readonly playerName: string;
  readonly companyName: string;
  readonly totalAssets: number;
  readonly totalDistanceNm: number;
  /** Minutes. */
  readonly totalFlightTime: number;
  readonly totalFlights: number;
}

export type ProfileSyncResult =
  | { readonly ok: true; readonly profileSynced: true }
  | { readonly ok: false; readonly profileSynced: false; readonly reason: 'pilot_duplicate' | 'network' };

type AuthBridge = Pick<Window['authAPI'], 'checkNickname' | 'setNickname' | 'setCompanyName' | 'markProfileSynced'>;

const failed = (reason: 'pilot_duplicate' | 'network'): ProfileSyncResult => ({ ok: false, profileSynced: false, reason });
const read = ({ data }: ServerReply): Readonly<Record<string, unknown>> => Object(data);
/** True when the server has accepted the name, or when it keeps the earlier name because a change costs money. */
const isAccepted = ({ success, reason }: Readonly<Record<string, unknown>>) =>
  success === true || reason === 'paid_change_required';

export const leaderboardEntry = (profile: Omit<Profile, 'playerName' | 'companyName'>): LeaderboardSubmission => {
  const records: Readonly<Record<LeaderboardCategory, number>> = {
    total_assets: profile.totalAssets,
    total_distance: profile.totalDistanceNm,
    total_flight_time: profile.totalFlightTime,
    total_missions_completed: profile.totalFlights,
  };
  const categories = Object.keys(records) as LeaderboardCategory[];
  return {
    google_sub: profile.googleSub,
    global_records: categories.map((category) => ({ category, value: records[category] })),
  };
};

export const syncProfile = async (
  auth: AuthBridge,
  leaderboard: Pick<Window['leaderboardAPI'], 'submit'>,
  profile: Profile,
  local: { readonly saveCompanyTag?: (tag: string) => void } = {},
): Promise<ProfileSyncResult> => {
  const { googleSub, playerName, companyName } = profile;
  try {
    const check = await auth.checkNickname(playerName);
    if (check.status !== 200) return failed('network');
    if (read(check).available !== true) return failed('pilot_duplicate');
    const nickname = read(await auth.setNickname(googleSub, playerName));
    if (!isAccepted(nickname)) return failed(nickname.reason === 'duplicate' ? 'pilot_duplicate' : 'network');
    const company = read(await auth.setCompanyName(googleSub, companyName));
    if (!isAccepted(company)) return failed('network');
    if (typeof company.company_tag === 'string') local.saveCompanyTag?.(company.company_tag);
    const submitted = read(await leaderboard.submit(leaderboardEntry(profile)));
    if (submitted.success !== true) return failed('network');
    await auth.markProfileSynced();
    return { ok: true, profileSynced: true };
  } catch (error) {
    console.error('[syncProfile] failed', error);
    return failed('network');
  }
};
