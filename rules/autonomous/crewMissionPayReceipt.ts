/** Converts the server's receipt for a hired crew's mission to the fields of a completed mission. */
import { passengerMissionTypes } from '../missions/passengerAndCargoCapacity.ts';
import type { AiCompletionReceipt, AiMissionRow } from '../records/autonomousMissions.ts';

export const receiptFields = (receipt: AiCompletionReceipt['settlement']) => ({
  reward: receipt.net_earned,
  base_amt: receipt.base_reward,
  lv15_amt: receipt.level_bonus,
  p0p_amt: 0,
  d02_amt: 0,
  d02_pct: null,
  region_amt: receipt.region_bonus,
  continent_amt: receipt.continent_bonus,
  weather_amt: receipt.weather_bonus,
  pilot_skill_amt: receipt.pilot_skill_bonus,
  dispatcher_skill_amt: receipt.dispatcher_skill_bonus,
  fuel_amt: receipt.fuel_cost,
  xpGained: receipt.captain_xp,
  copilotXpGained: receipt.copilot_xp,
});

/**
 * Whether the mission's pay depended on its passengers, and not on its cargo. For missions that exist only in the save, this is
 * true only for the type "PAX".
 */
export const isPaidPerPassenger = ({
  mission_type,
  server_session_id,
}: Pick<AiMissionRow, 'mission_type' | 'server_session_id'>) =>
  server_session_id ? passengerMissionTypes.includes(mission_type) : mission_type === 'PAX';

/** The number of passengers on a usual flight, by aircraft category. */
export const AI_TYPICAL_PAX: Readonly<Record<string, number>> = {
  'Single Piston': 3,
  'Multi Piston': 6,
  Turboprop: 9,
  Jet: 8,
  Airliner: 150,
};
