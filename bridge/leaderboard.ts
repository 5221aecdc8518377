/** The global leaderboard. */
import { getJson, postJson } from './nameAndLeaderboardRequests.ts';

export type LeaderboardCategory = 'total_assets' | 'total_distance' | 'total_flight_time' | 'total_missions_completed';

export interface LeaderboardSubmission {
  readonly google_sub: string;
  readonly global_records: readonly { readonly category: LeaderboardCategory; readonly value: number }[];
}

export const leaderboardAPI = {
  submit: postJson((payload: LeaderboardSubmission) => ['/leaderboard/submit', payload]),
  get: getJson((category: LeaderboardCategory, google_sub?: string | null) => [
    '/leaderboard',
    { scope: 'global', category, google_sub },
  ]),
} as const;
