/**
 * The messages about other players on the live map. Each `revision` and `cursor` is higher than the one before, which shows the
 * order of the updates.
 */
import type { MissionType } from './mission.ts';
import type { EmployeeGrade } from './staff.ts';

export type LiveFlightRoute = { readonly dep_icao: string; readonly arr_icao: string };

export type LiveFlightDetails = {
  /** "general" for a mission from the mission board, "global" for a competitive contract. */
  readonly source: 'general' | 'global';
  readonly captain_level: number | null;
  readonly mission_type: MissionType;
  readonly listed_reward: number | null;
  readonly copilot: Readonly<{ name: string; grade: EmployeeGrade; level: number; enhancement_tier?: number }> | null;
};

export type LivePosition = {
  readonly user_id: number;
  readonly latitude: number;
  readonly longitude: number;
  /** Degrees, 0 to 360. */
  readonly heading: number;
  readonly aircraft_name: string | null;
  readonly updated_at: number;
  readonly revision: number;
};

type ProfileFields = {
  readonly reputation: number | null;
  readonly hub_icao: string | null;
  readonly company_name: string | null;
  readonly captain_name: string | null;
  readonly route: LiveFlightRoute | null;
  readonly details: LiveFlightDetails | null;
  readonly profile_revision: number;
};

export type LiveProfile = ProfileFields & Readonly<{ user_id: number; aircraft_name: string | null; updated_at: number }>;

export type LiveUser = LivePosition & ProfileFields;

export type LiveServerFrame =
  | Readonly<{ kind: 'live_user_removed'; user_id: number; updated_at: number; revision: number }>
  | Readonly<{ kind: 'live_users_snapshot'; self_user_id: number; cursor: number; users: readonly LiveUser[] }>
  | {
      readonly kind: 'live_users_delta';
      readonly self_user_id: number;
      readonly cursor: number;
      readonly profiles: readonly LiveProfile[];
      readonly positions: readonly LivePosition[];
    };
