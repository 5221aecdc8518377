import { beforeEach, expect, test, vi } from 'vitest';
import { conversationalDuration, missionBriefingLines } from './briefing.ts';
import { localizeMissionCargoLabel } from './cargoLabels.ts';
import { formatCargoLoad, formatDuration, formatRemaining } from './durationsAndLoads.ts';

let language = 'en';
beforeEach(() => {
  language = 'en';
  vi.stubGlobal('localStorage', { getItem: () => JSON.stringify({ language }) });
});

test.each([
  [2, '5분', '5 minutes', '5分'],
  [62, '한 시간', '1 hour', '1時間'],
  [90, '한 시간 반', '1 hour 30 minutes', '1時間半'],
  [30, '30분', '30 minutes', '30分'],
  [125, '두 시간 5분', '2 hours 5 minutes', '2時間5分'],
  [660, '11 시간', '11 hours', '11時間'],
])('the dispatcher rounds %i minutes to a multiple of five, and says the time in everyday words', (minutes, ko, en, ja) => {
  expect((['ko', 'en', 'ja'] as const).map((each) => conversationalDuration(minutes, each))).toEqual([ko, en, ja]);
});

test('every line that the dispatcher says about a mission names the destination, and contains no unfilled placeholder', () => {
  for (language of ['ko', 'en', 'ja']) {
    for (const missionType of ['PAX', 'Cargo', 'VIP', 'MEDEVAC', 'Smuggling', 'Training'] as const) {
      const lines = missionBriefingLines({ missionType, cargoLabel: 'Mail' }, { destination: 'Jeju', minutes: 62 });
      expect(lines).toHaveLength(6);
      for (const line of lines) expect(line).toMatch(/^[^{}]*Jeju[^{}]*$/);
    }
  }
});

test('a cargo label that was stored in Korean is shown in the player’s present language', () => {
  expect(['우편물', 'cargo_item_mail', 'Cargo', ''].map(localizeMissionCargoLabel)).toEqual(['Mail', 'Mail', 'Cargo', undefined]);
});

test('times and loads are written in a short form, such as "2hr 5min"', () => {
  expect([125, 120, 45].map(formatDuration)).toEqual(['2hr 5min', '2hr 0min', '45min']);
  expect([0, 59, 61, 3600, 3725].map(formatRemaining)).toEqual(['Expired', '59s', '1m', '1h', '1h 2m']);
  const loads = [
    [2000, 0.85],
    [999, 1],
    [1000, 1],
    [null, 0.85],
  ] as const;
  expect(loads.map(([capacity, factor]) => formatCargoLoad(capacity, factor))).toEqual([
    '1.7 t · 85%',
    '999 kg · 100%',
    '1 t · 100%',
    '— kg · 85%',
  ]);
});
