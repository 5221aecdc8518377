/** The global leaderboard. */
import { declareGetRequestToServer, declarePostRequestToServer } from './nameAndLeaderboardRequests.ts';

export type LeaderboardCategory = 'total_assets' | 'total_distance' | 'total_flight_time' | 'total_missions_completed';

export interface LeaderboardSubmission {
  readonly google_sub: string;
  readonly global_records: readonly { readonly category: LeaderboardCategory; readonly value: number }[];
}

export const leaderboardAPI = {
  submit: declarePostRequestToServer((payload: LeaderboardSubmission) => ['/leaderboard/submit', payload]),
  get: declareGetRequestToServer((category: LeaderboardCategory, google_sub?: string | null) => [
    '/leaderboard',
    { scope: 'global', category, google_sub },
  ]),
} as const;
