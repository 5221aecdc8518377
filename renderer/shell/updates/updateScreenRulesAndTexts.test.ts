/*
 * Checks when an update keeps the player out of the game, and what the update screen then says.
 * Each case starts from the store's initial state, an idle updater without an error, and overrides
 * only the fields that matter. Status texts are compared as keys, an error text through `t`, and
 * sizes and notes as finished strings.
 */
import { expect, test } from 'vitest';
import type { UpdateState } from '../../../bridge/programUpdates.ts';
import { t } from '../../texts/texts.ts';
import {
  formatBytes,
  formatSpeed,
  pickReleaseNotes,
  pickUpdateErrorText,
  pickUpdateStatusTextKey,
  shouldBlockGameEntry,
} from './updateScreenRulesAndTexts.ts';
import { createInitialUpdateState } from './useUpdateStore.ts';

const state = (changes: Partial<UpdateState>): UpdateState => ({ ...createInitialUpdateState('1.0.0'), ...changes });
const failed = (code: 'check-failed' | 'download-failed') => state({ phase: 'error', error: { code, message: '' } });

// A required update blocks even in the phase 'not-available', and putting it off has no effect.
// Its own message gives way to the progress text once the download runs.
test.each([
  [state({ phase: 'checking' }), false, false, 'upd_checking'],
  [state({ phase: 'not-available', belowMinimum: true }), true, true, 'upd_force_message'],
  [state({ phase: 'available' }), false, true, 'upd_available'],
  [state({ phase: 'available' }), true, false, 'upd_available'],
  [state({ phase: 'downloading', belowMinimum: true }), false, true, 'upd_downloading'],
  [state({ phase: 'downloaded' }), true, true, 'upd_downloaded'],
  [failed('check-failed'), false, false, 'upd_error_install'],
  [failed('download-failed'), true, true, 'upd_error_download'],
])(
  'an update can keep the player out of the game (update: $phase, required: $belowMinimum, postponed: $1, kept out: $2)',
  (update, dismissed, blocks, status) => {
    expect(shouldBlockGameEntry(update, dismissed)).toBe(blocks);
    expect(pickUpdateStatusTextKey(update)).toBe(status);
  },
);

test.each([
  [state({ phase: 'available' }), false],
  [state({ phase: 'downloaded' }), false],
  [state({ phase: 'available', belowMinimum: true }), true],
])(
  'during a flight, only a required update keeps the player out of the game (update: $phase, required: $belowMinimum, kept out: $1)',
  (update, blocks) => {
    // Nothing is put off here, so the flight alone lets the first two rows through.
    expect(shouldBlockGameEntry(update, false, true)).toBe(blocks);
  },
);

test('an error from the update server is shown as a connection error', () => {
  expect(pickUpdateErrorText('HTTP 500')).toBe(t('ss_err_network'));
});

test.each([
  [500, '500 B'],
  [1536, '1.5 KB'],
  [1048576, '1.0 MB'],
  [5 * 1024 ** 4, '5120.0 GB'],
  [0, '0 MB'],
  [Number.NaN, '0 MB'],
])('%d bytes are shown as %s', (bytes, text) => expect(formatBytes(bytes)).toBe(text));

test("a download speed of 0 isn't shown", () => expect([formatSpeed(0), formatSpeed(2048)]).toEqual(['', '2.0 KB/s']));

test("release notes are shown in the player's language if possible, and otherwise in another one", () => {
  // This holds only while the player's language is 'ko', because in any other the general notes
  // would win.
  expect(pickReleaseNotes(state({ releaseNotes: 'any', releaseNotesByLanguage: { ko: '한국어' } }))).toBe('한국어');
  expect(pickReleaseNotes(state({ releaseNotesByLanguage: { ja: '日本語' } }))).toBe('日本語');
});
