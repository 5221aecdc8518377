import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { removeLeadingEmoji } from '../texts/removeLeadingEmoji.ts';
import { formatDate, isDeletable, readMilesReward } from './mailRewardsAndDates.ts';

beforeAll(() => void vi.stubEnv('TZ', 'Asia/Seoul'));
afterAll(() => void vi.unstubAllEnvs());

test.each([
  ['2026-03-17 14:05:59', '03-17 23:05'],
  ['2026-03-17 14:05:59.123', '03-17 23:05'],
  ['2026-12-31T20:00:00Z', '01-01 05:00'],
  ['2026-03-17T14:05:59', '03-17 14:05'],
  ['some time last week', 'some time '],
])('a mail’s stored time %s is shown as %s on a computer in Seoul', (time, text) => {
  expect(formatDate(time)).toBe(text);
});

test.each([
  ['from the game itself', null, 0, null, 0, true],
  ['from the server without miles', 'uuid', 0, null, 0, true],
  ['with unclaimed miles', 'uuid', 5, null, 5, false],
  ['with claimed miles', 'uuid', 5, '2026-03-17', 5, true],
])(
  'a mail can be deleted only if it contains no unclaimed miles (a mail %s)',
  (_, server_reward_mail_id, attached_special_currency, claimed_at, miles, deletable) => {
    const mail = { server_reward_mail_id, attached_special_currency, claimed_at };
    expect([readMilesReward(mail), isDeletable(mail)]).toEqual([miles, deletable]);
  },
);

test.each([
  ['✉\uFE0F 받은 메일', '받은 메일'],
  ['🗑 Delete read', 'Delete read'],
  ['受信箱', '受信箱'],
])('an emoji at the beginning of a label isn’t shown ("%s")', (text, words) => {
  expect(removeLeadingEmoji(text)).toBe(words);
});
