import { beforeEach, describe, expect, test, vi } from 'vitest';
import {
  type DialogueContext,
  type DialogueLine,
  type DialogueSet,
  findOccasion,
  findOpeningLines,
  pickRandom,
} from './dialogue.ts';
import { DISPATCHER_DIALOGUES, GENERAL_DISPATCHER_DIALOGUES } from './lines/dispatcher.ts';
import { HR_DIALOGUES, LB_DIALOGUES } from './lines/hr.ts';
import { GENERAL_MECHANIC_DIALOGUES, MECHANIC_DIALOGUES } from './lines/mechanic.ts';
import { PILOT_DIALOGUES } from './lines/pilot.ts';

const speak = (language: string) => vi.stubGlobal('localStorage', { getItem: () => JSON.stringify({ language }) });
beforeEach(() => speak('en'));

describe('a line', () => {
  test('never comes from the same position twice in a row, whatever the list', () => {
    const memory = { current: -1 };
    const positions = Array.from({ length: 200 }, (_, turn) => {
      const before = memory.current;
      pickRandom(turn % 2 ? ['a', 'b', 'c'] : ['d', 'e'], memory);
      return [before, memory.current];
    });
    expect(positions.filter(([before, after]) => before === after)).toEqual([]);
    expect([0, 1, 2].filter((each) => !positions.some(([, after]) => after === each))).toEqual([]);
  });

  test('that is the only one comes every time', () => {
    const memory = { current: -1 };
    expect([pickRandom(['a'], memory), pickRandom(['a'], memory)]).toEqual(['a', 'a']);
  });

  test.each([
    ['en', 'Hello'],
    ['ja', '안녕'],
    ['fr', '안녕'],
  ])('without Japanese, for a player who reads "%s", is "%s"', (language, text) => {
    speak(language);
    expect(pickRandom([{ ko: '안녕', en: 'Hello' }], { current: -1 })).toBe(text);
  });
});

/** By its number in the set. -1: none holds. */
const occasion = (set: DialogueSet, context: DialogueContext): number => {
  const lines = findOccasion(set, context);
  return set.CONDITIONAL?.findIndex((each) => each.lines === lines) ?? -1;
};
const earned = (newest: number, older: number) => ({ recentFlights: [{ net_earned: newest }, { net_earned: older }] });
const used = (hobbsHours: number) => ({ maintenance: { hobbsHours, lastMaintenanceAt: 100, maintenanceIntervalHours: 50 } });
const staff = { hasStrike: false, hasOverdue: false, hasLowLoyalty: false, hasInactive: false };
const finance = (balance: number) => ({ finance: { balance, weeklyExpense: 1000 } });
const [hard, far, inClouds] = [{ landing_grade: 'Hard' }, { distance_nm: 600, aircraft_range_nm: 1000 }, { weather_cat: 'IFR' }];

describe('the occasion', () => {
  test.each<[DialogueContext, number]>([
    [{}, -1],
    [{ lastFlight: { mission_type: 'VIP' }, ...earned(150, 100) }, 0],
    [earned(130, 100), 1],
    [earned(129, 100), -1],
    [earned(70, 100), 2],
    [earned(71, 100), -1],
    [earned(100, 0), -1],
    // A profit after a loss is better news, and a greater loss is worse.
    [earned(100, -100), 1],
    [earned(-300, -100), 2],
    [earned(-50, -100), -1],
    [{ recentFlights: [{ net_earned: 100 }] }, -1],
    [{ reputation: 39.9 }, 3],
    [{ reputation: 40 }, -1],
  ])('of the dispatcher for %j is %i', (context, expected) => {
    expect(occasion(DISPATCHER_DIALOGUES, context)).toBe(expected);
  });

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
  ])('of the mechanic for %j is %i', (context, expected) => {
    expect(occasion(MECHANIC_DIALOGUES, context)).toBe(expected);
  });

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
  ])('of the HR manager for %j is %i', (context, expected) => {
    expect(occasion(HR_DIALOGUES, context)).toBe(expected);
  });

  test.each<[DialogueContext, number]>([
    [{ lastFlight: { ...far, landing_grade: 'Crash' } }, 0],
    [{ lastFlight: { ...far, ...hard } }, 1],
    [{ lastFlight: { ...far, landing_grade: 'Excellent' } }, 2],
    [{ lastFlight: { ...far, ...inClouds } }, 3],
    [{ lastFlight: { ...inClouds, landing_grade: 'Severe' } }, 4],
  ])('of the captain for %j is %i', (context, expected) => {
    expect(occasion(PILOT_DIALOGUES, context)).toBe(expected);
  });

  test('comes before the weather, and the weather before idle talk', () => {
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

test('every line fits into a bubble in three languages, and none comes twice', () => {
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
