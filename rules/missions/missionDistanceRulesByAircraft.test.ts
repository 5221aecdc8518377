import { expect, test } from 'vitest';
import { withGeneralMissionPolicy } from './missionDistanceRulesByAircraft.ts';
import { exampleAircraftType } from './testAircraft.ts';

test("for ordinary missions, the game's own distance rules replace the distances in the aircraft catalogue", () => {
  const row = exampleAircraftType({ aircraft_id: 'AL021', mission_dist_min_nm: 999, dist_profile: 'short' });
  expect(withGeneralMissionPolicy(row)).toEqual({ ...row, mission_dist_min_nm: 200, dist_profile: 'long' });
  const never = { ...row, mission_dist_min_nm: null };
  expect(withGeneralMissionPolicy(never)).toBe(never);
});
