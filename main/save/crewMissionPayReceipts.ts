/** Stores the server's receipt for an autonomous mission in the mission's row, from which the page reads it. */
import type { Database } from 'better-sqlite3';
import { receiptFields } from '../../rules/autonomous/crewMissionPayReceipt.ts';
import type { AiCompletionReceipt, AiMissionRow, CompletedAiMission } from '../../rules/records/autonomousMissions.ts';
import { anyObject, fits, parseAndCheckJson } from '../../rules/valueShapes.ts';

type Settlement = AiCompletionReceipt['settlement'];

/** The amounts in a receipt, in the order in which they are checked. `true` marks an amount that can be negative. */
const settlementFields: Readonly<Record<keyof Settlement, boolean>> = {
  base_reward: false,
  level_bonus: false,
  region_bonus: false,
  continent_bonus: false,
  weather_bonus: false,
  pilot_skill_bonus: false,
  dispatcher_skill_bonus: false,
  fuel_cost: false,
  net_earned: true,
  captain_xp: false,
  copilot_xp: false,
};

/** Returns only the known fields of the server's receipt. Throws an error that names the first invalid field. */
const parseAiCompletionReceipt = (value: unknown): Settlement => {
  if (!fits(anyObject, value)) throw new Error('AI_COMPLETION_RECEIPT_INVALID');
  const fields = Object.entries(settlementFields).map(([name, mayBeNegative]) => {
    const amount = value[name];
    if (!Number.isSafeInteger(amount) || (Number(amount) < 0 && !mayBeNegative)) {
      throw new Error(`AI_COMPLETION_RECEIPT_INVALID:${name}`);
    }
    return [name, amount];
  });
  return Object.fromEntries(fields);
};

/** Returns the receipt from the mission's row, or null when it is missing, damaged, or belongs to another mission. */
export const readAiCompletionReceipt = (
  row: Pick<AiMissionRow, 'completion_receipt_json' | 'server_session_id'>,
): Settlement | null => {
  const stored = parseAndCheckJson(row.completion_receipt_json, anyObject);
  if (stored?.version !== 1 || !row.server_session_id || stored.sessionId !== row.server_session_id) return null;
  try {
    return parseAiCompletionReceipt(stored.settlement);
  } catch {
    // If the stored receipt is damaged, the next reconciliation stores it again, because the server still has it.
    return null;
  }
};

/** Returns the row as the page gets it, with the amounts of its receipt. */
export const aiCompletionRow = (row: AiMissionRow): CompletedAiMission => {
  const receipt = readAiCompletionReceipt(row);
  if (receipt) return { ...row, ...receiptFields(receipt) };
  return row.completion_receipt_json ? { ...row, base_amt: null, fuel_amt: null } : row;
};

/** Adds one to the aircraft's number of missions. A mission that was already completed isn't counted again. */
export const incrementAiCompletionCount = (db: Database, sessionId: string): void => {
  db.prepare(
    `UPDATE owned_aircraft SET mission_count = COALESCE(mission_count, 0) + 1
     WHERE id IN (SELECT aircraft_own_id FROM ai_missions WHERE server_session_id = ? AND status = 'ACTIVE')`,
  ).run(sessionId);
};

/**
 * Stores the server's `settlement`, and marks the mission as completed. Without `completedAt`, the stored time of completion is
 * kept. If there is none, the current time is stored.
 */
export const persistAiCompletionReceipt = (
  db: Database,
  sessionId: string,
  settlement: unknown,
  completedAt: string | null = null,
): void => {
  const receipt = parseAiCompletionReceipt(settlement);
  incrementAiCompletionCount(db, sessionId);
  const { xpGained, copilotXpGained, ...amounts } = receiptFields(receipt);
  db.prepare(
    `UPDATE ai_missions SET status = 'DONE', completed_at = COALESCE(@completedAt, completed_at, datetime('now')),
       ${Object.keys(amounts).map((column) => `${column} = @${column}`)}, completion_receipt_json = @json
     WHERE server_session_id = @sessionId AND status IN ('ACTIVE', 'DONE')`,
  ).run({
    ...amounts,
    completedAt,
    sessionId,
    json: JSON.stringify({ version: 1, sessionId, settlement: receipt } satisfies AiCompletionReceipt),
  });
};
