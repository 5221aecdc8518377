/**
 * The shortest mission and the distance profile of each aircraft type, for ordinary missions. They replace the catalogue's
 * values.
 */
import type { CatalogueAircraft } from '../records/aircraft.ts';

/** The name of these distance rules. Stored offers that were made under other rules aren't shown again. */
export const GENERAL_MISSION_POLICY_KEY = 'general-time-bands-20261020-v1';

export type DistanceProfile = NonNullable<CatalogueAircraft['dist_profile']>;

/** Each row holds the shortest mission in nautical miles, the distance profile, and the ids of the aircraft types. */
const rows: readonly (readonly [minNm: number, profile: DistanceProfile, aircraftIds: string])[] = [
  [2.2, 'short', 'DL002'],
  [6, 'short', 'DL003'],
  [15, 'short', 'DL001'],
  [34.5, 'short', 'SP005'],
  [40, 'short', 'SP002 SP007'],
  [41.5, 'short', 'SP001'],
  [50, 'short', 'SP011'],
  [60, 'short', 'MP001 MP004 SP003 TP001 TP003 TP013 TP014'],
  [70, 'short', 'SP006 TP008'],
  [80, 'short', 'MP002 MP003'],
  [90, 'short', 'SP004'],
  [90, 'medium', 'TP004'],
  [100, 'short', 'JT001 TP009'],
  [100, 'medium', 'JT006 TP005 TP006'],
  [120, 'short', 'TP007 TP010 TP011 TP012'],
  [120, 'medium', 'JT002 TP002'],
  [150, 'medium', 'AL009 AL024 AL025 AL026 AL027'],
  [180, 'long', 'JT005'],
  [200, 'medium', 'AL001 AL002 AL003 AL004 AL010 AL011 AL014 AL016 AL018 AL022 AL023 AL029 JT003'],
  [200, 'long', 'AL005 AL006 AL007 AL008 AL012 AL015 AL017 AL019 AL020 AL021 AL028 AL030 AL031 JT004 JT007'],
  [480, 'medium', 'ML001'],
  [520, 'medium', 'ML002'],
];

type Policy = { readonly mission_dist_min_nm: number; readonly dist_profile: DistanceProfile };

export const GENERAL_MISSION_AIRCRAFT: ReadonlyMap<string, Policy> = new Map(
  rows.flatMap(([mission_dist_min_nm, dist_profile, aircraftIds]) =>
    aircraftIds.split(' ').map((aircraftId) => [aircraftId, { mission_dist_min_nm, dist_profile }] as const),
  ),
);

/**
 * Replaces the catalogue's shortest mission and distance profile. A type without a shortest mission flies no missions, and stays
 * as it is.
 */
export const withGeneralMissionPolicy = <
  Row extends Pick<CatalogueAircraft, 'aircraft_id' | 'mission_dist_min_nm' | 'dist_profile'>,
>(
  row: Row,
): Row => {
  const policy = GENERAL_MISSION_AIRCRAFT.get(row.aircraft_id);
  return policy && row.mission_dist_min_nm !== null ? { ...row, ...policy } : row;
};
