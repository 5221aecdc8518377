/** Stores the notes of a test program that plays the game by itself. Only for developers who set `WL_AUTOPLAY_QA=1`. */
import { readFileSync } from 'node:fs';
import path from 'node:path';
import type { PageCallHandlers } from '../../bridge/pageApis.ts';
import { fieldsOf } from '../readUntypedValues.ts';
import { writeFileAtomicSync } from '../writeFileAtomic.ts';

interface AutoplayQaServices {
  readonly packaged: boolean;
  readonly env: Readonly<Record<string, string | undefined>>;
  /** The folder in which the notes are stored. */
  readonly application: string;
}

const MAX_BYTES = 256 * 1024;

const isRecord = (value: unknown): value is object => typeof value === 'object' && value !== null && !Array.isArray(value);

const isCampaignState = (value: unknown): boolean => {
  const state = fieldsOf(value);
  const { schemaVersion, iteration, runner, coverage } = state;
  return (
    schemaVersion === 4 &&
    Number.isSafeInteger(iteration) &&
    Number(iteration) >= 0 &&
    [runner, coverage].every(isRecord) &&
    ['campaignStatus', 'currentLongTermGoal', 'currentGoal', 'nextDecision', 'updatedAt'].every(
      (name) => typeof state[name] === 'string',
    ) &&
    ['recentActions', 'suspicious', 'unknown', 'confirmedBugs'].every((name) => Array.isArray(state[name]))
  );
};

export const createPlaytestBotNotesHandlers = ({ packaged, env, application }: AutoplayQaServices) => {
  const file = path.join(application, 'SELF_QA_STATE.json');
  const isEnabled = !packaged && env.WL_AUTOPLAY_QA === '1';
  return {
    'v1:autoplay-qa-enabled': () => {
      if (isEnabled) console.log('[autoplay-qa] renderer opt-in enabled');
      return isEnabled;
    },
    'v1:autoplay-qa-read-state': () => {
      if (!isEnabled) return null;
      try {
        const state: unknown = JSON.parse(readFileSync(file, 'utf8'));
        return isRecord(state) ? fieldsOf(state) : null;
      } catch {
        // If the file is missing or can't be read, there are no notes.
        return null;
      }
    },
    'v1:autoplay-qa-record-state': (state) => {
      if (!isEnabled) return { ok: false, code: 'QA_NOT_ENABLED' };
      if (!isCampaignState(state)) return { ok: false, code: 'INVALID_QA_STATE' };
      const text = JSON.stringify(state, null, 2);
      if (Buffer.byteLength(text) > MAX_BYTES) return { ok: false, code: 'QA_STATE_TOO_LARGE' };
      writeFileAtomicSync(file, `${text}\n`);
      return { ok: true };
    },
  } satisfies Partial<PageCallHandlers>;
};
