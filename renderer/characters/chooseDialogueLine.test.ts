import { beforeEach, describe, expect, test, vi } from 'vitest';
import {
  type DialogueContext,
  type DialogueLine,
  type DialogueSet,
  findOccasionLines,
  findOpeningLines,
  pickRandom,
} from './chooseDialogueLine.ts';
import { DISPATCHER_DIALOGUES, GENERAL_DISPATCHER_DIALOGUES } from './lines/dispatcher.ts';
import { HR_DIALOGUES, LB_DIALOGUES } from './lines/hrAndLeaderboard.ts';
import { GENERAL_MECHANIC_DIALOGUES, MECHANIC_DIALOGUES } from './lines/mechanic.ts';
import { PILOT_DIALOGUES } from './lines/pilot.ts';

const speak = (language: string) => vi.stubGlobal('localStorage', { getItem: () => JSON.stringify({ language }) });
beforeEach(() => speak('en'));

describe('a line of dialogue is chosen at random', () => {
  test('a line of dialogue never has the same index as the previous line, even if the two lines come from different lists', () => {
    const memory = { current: -1 };
    const positions = Array.from({ length: 200 }, (_, turn) => {
      const before = memory.current;
      pickRandom(turn % 2 ? ['a', 'b', 'c'] : ['d', 'e'], memory);
      return [before, memory.current];
    });
    expect(positions.filter(([before, after]) => before === after)).toEqual([]);
    expect([0, 1, 2].filter((each) => !positions.some(([, after]) => after === each))).toEqual([]);
  });

  test('if a list contains only one line of dialogue, this line is chosen every time', () => {
    const memory = { current: -1 };
    expect([pickRandom(['a'], memory), pickRandom(['a'], memory)]).toEqual(['a', 'a']);
  });

  test.each([
    ['en', 'Hello'],
    ['ja', '안녕'],
    ['fr', '안녕'],
  ])('in the language "%s", a line that exists only in Korean and English is shown as "%s"', (language, text) => {
    speak(language);
    expect(pickRandom([{ ko: '안녕', en: 'Hello' }], { current: -1 })).toBe(text);
  });
});

/** Returns the index of the special occasion that the character speaks about, or -1 if there is none. */
const occasion = (set: DialogueSet, context: DialogueContext): number => {
  const lines = findOccasionLines(set, context);
  return set.CONDITIONAL?.findIndex((each) => each.lines === lines) ?? -1;
};
const earned = (newest: number, older: number) => ({ recentFlights: [{ net_earned: newest }, { net_earned: older }] });
const used = (hobbsHours: number) => ({ maintenance: { hobbsHours, lastMaintenanceAt: 100, maintenanceIntervalHours: 50 } });
const staff = { hasStrike: false, hasOverdue: false, hasLowLoyalty: false, hasInactive: false };
const finance = (balance: number) => ({ finance: { balance, weeklyExpense: 1000 } });
const [hard, far, inClouds] = [{ landing_grade: 'Hard' }, { distance_nm: 600, aircraft_range_nm: 1000 }, { weather_cat: 'IFR' }];

describe('a character speaks about the company’s situation', () => {
  test.each<[DialogueContext, number]>([
    [{}, -1],
    [{ lastFlight: { mission_type: 'VIP' }, ...earned(150, 100) }, 0],
    [earned(130, 100), 1],
    [earned(129, 100), -1],
    [earned(70, 100), 2],
    [earned(71, 100), -1],
    [earned(100, 0), -1],
    // After a loss, a profit counts as growth, and a greater loss as a decline.
    [earned(100, -100), 1],
    [earned(-300, -100), 2],
    [earned(-50, -100), -1],
    [{ recentFlights: [{ net_earned: 100 }] }, -1],
    [{ reputation: 39.9 }, 3],
    [{ reputation: 40 }, -1],
  ])(
    'in the situation %j, the dispatcher speaks about the special occasion with the index %i (-1: no special occasion)',
    (context, expected) => {
      expect(occasion(DISPATCHER_DIALOGUES, context)).toBe(expected);
    },
  );

  test.each<[DialogueContext, number]>([
    [{ lastFlight: { landing_grade: 'Gear' }, ...used(150) }, 0],
    [{ lastFlight: hard, ...used(142.5) }, 1],
    [{ lastFlight: hard, ...used(142.4) }, 2],
    [used(Number.NaN), -1],
    [{ lastFlight: { ...far, ...inClouds } }, 3],
    [{ lastFlight: far }, 4],
    [{ lastFlight: { distance_nm: 600, aircraft_range_nm: 0 } }, -1],
    [{ lastFlight: { landing_grade: 'Good' } }, 5],
    [{ lastFlight: { landing_grade: 'Firm' } }, -1],
  ])(
    'in the situation %j, the mechanic speaks about the special occasion with the index %i (-1: no special occasion)',
    (context, expected) => {
      expect(occasion(MECHANIC_DIALOGUES, context)).toBe(expected);
    },
  );

  test.each<[DialogueContext, number]>([
    [{ staff: { ...staff, hasStrike: true, hasOverdue: true }, ...finance(0) }, 0],
    [{ staff: { ...staff, hasOverdue: true, hasLowLoyalty: true }, ...finance(0) }, 1],
    [{ staff: { ...staff, hasLowLoyalty: true }, ...finance(999) }, 2],
    [{ staff: { ...staff, hasLowLoyalty: true, hasInactive: true }, ...finance(1000) }, 3],
    [{ staff: { ...staff, hasInactive: true }, ...finance(9000) }, 4],
    [finance(4001), 5],
    [finance(4000), -1],
    [{ aircraftSlot: { used: 4, capacity: 5 } }, 6],
    [{ aircraftSlot: { used: 5, capacity: 5 } }, -1],
  ])(
    'in the situation %j, the HR manager speaks about the special occasion with the index %i (-1: no special occasion)',
    (context, expected) => {
      expect(occasion(HR_DIALOGUES, context)).toBe(expected);
    },
  );

  test.each<[DialogueContext, number]>([
    [{ lastFlight: { ...far, landing_grade: 'Crash' } }, 0],
    [{ lastFlight: { ...far, ...hard } }, 1],
    [{ lastFlight: { ...far, landing_grade: 'Excellent' } }, 2],
    [{ lastFlight: { ...far, ...inClouds } }, 3],
    [{ lastFlight: { ...inClouds, landing_grade: 'Severe' } }, 4],
  ])(
    'in the situation %j, the captain speaks about the special occasion with the index %i (-1: no special occasion)',
    (context, expected) => {
      expect(occasion(PILOT_DIALOGUES, context)).toBe(expected);
    },
  );

  test('a character prefers lines about a special occasion to lines about the weather, and either of them to small talk', () => {
    const { CONDITIONAL, WEATHER, IDLE } = PILOT_DIALOGUES;
    expect(findOpeningLines(PILOT_DIALOGUES, { lastFlight: hard }, 'VFR')).toBe(CONDITIONAL[1]?.lines);
    expect(findOpeningLines(PILOT_DIALOGUES, {}, 'LIFR')).toBe(WEATHER.LIFR);
    expect(findOpeningLines(PILOT_DIALOGUES, {})).toBe(IDLE);
    expect(findOpeningLines(MECHANIC_DIALOGUES, {}, 'LIFR')).toBe(MECHANIC_DIALOGUES.IDLE);
  });
});

const sets: Readonly<Record<string, DialogueSet>> = {
  DISPATCHER_DIALOGUES,
  GENERAL_DISPATCHER_DIALOGUES,
  MECHANIC_DIALOGUES,
  GENERAL_MECHANIC_DIALOGUES,
  HR_DIALOGUES,
  PILOT_DIALOGUES,
  LB_DIALOGUES,
};

test('every line of dialogue is unique, and fits into a speech bubble in all three languages', () => {
  const lines = Object.values(sets).flatMap(({ IDLE, CLICK, WEATHER, CONDITIONAL = [] }): DialogueLine[] => [
    ...IDLE,
    ...CLICK,
    ...Object.values(WEATHER ?? {}).flat(),
    ...CONDITIONAL.flatMap((each) => each.lines),
  ]);
  const texts = lines.map((line) => (typeof line === 'string' ? [line] : [line.ko, line.en, line.ja ?? '']));
  expect(texts.filter((each) => each.length !== 3 || each.some((text) => !text || text.length > 86))).toEqual([]);
  const all = texts.flat();
  expect(all.filter((text, at) => all.indexOf(text) !== at)).toEqual([]);
});
