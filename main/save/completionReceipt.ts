/** What the server paid for an autonomous mission, kept with its row until the player has seen it. */
import type { Database } from 'better-sqlite3';
import { receiptFields } from '../../rules/autonomous/crewReceipt.ts';
import type { AiCompletionReceipt, AiMissionRow, CompletedAiMission } from '../../rules/records/autonomous.ts';
import { fits, readStored, record } from '../../rules/shapes.ts';

type Settlement = AiCompletionReceipt['settlement'];

/** True: the amount may be negative. In the order in which they are checked. */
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

/** Leaves out whatever else the server sends. Raises the name of the first field that is wrong. */
const parseAiCompletionReceipt = (value: unknown): Settlement => {
  if (!fits(record, value)) throw new Error('AI_COMPLETION_RECEIPT_INVALID');
  const fields = Object.entries(settlementFields).map(([name, mayBeNegative]) => {
    const amount = value[name];
    if (!Number.isSafeInteger(amount) || (Number(amount) < 0 && !mayBeNegative)) {
      throw new Error(`AI_COMPLETION_RECEIPT_INVALID:${name}`);
    }
    return [name, amount];
  });
  return Object.fromEntries(fields);
};

/** Null when there is none that can be read, or when it belongs to another session. */
export const readAiCompletionReceipt = (
  row: Pick<AiMissionRow, 'completion_receipt_json' | 'server_session_id'>,
): Settlement | null => {
  const stored = readStored(row.completion_receipt_json, record);
  if (stored?.version !== 1 || !row.server_session_id || stored.sessionId !== row.server_session_id) return null;
  try {
    return parseAiCompletionReceipt(stored.settlement);
  } catch {
    // The server still has it, and it is stored again with the next reconciliation.
    return null;
  }
};

/** A row as the page gets it. */
export const aiCompletionRow = (row: AiMissionRow): CompletedAiMission => {
  const receipt = readAiCompletionReceipt(row);
  if (receipt) return { ...row, ...receiptFields(receipt) };
  return row.completion_receipt_json ? { ...row, base_amt: null, fuel_amt: null } : row;
};

/** The aircraft has flown one mission more. Of a mission that is over it was counted before. */
export const incrementAiCompletionCount = (db: Database, sessionId: string): void => {
  db.prepare(
    `UPDATE owned_aircraft SET mission_count = COALESCE(mission_count, 0) + 1
     WHERE id IN (SELECT aircraft_own_id FROM ai_missions WHERE server_session_id = ? AND status = 'ACTIVE')`,
  ).run(sessionId);
};

/** `settlement`: as the server sent it. Without a time the mission ended when it is known to have, else now. */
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
