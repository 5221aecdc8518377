/** For tests: what the server paid for a hired crew's flight. */
export const exampleCrewMissionPayReceipt = {
  base_reward: 900,
  level_bonus: 0,
  region_bonus: 0,
  continent_bonus: 0,
  weather_bonus: 0,
  pilot_skill_bonus: 0,
  dispatcher_skill_bonus: 0,
  fuel_cost: 100,
  net_earned: 800,
  captain_xp: 5,
  copilot_xp: 0,
};
