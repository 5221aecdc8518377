/** What the characters say, and how a line is chosen. */
import type { FlightCategory } from '../../rules/records/mission.ts';
import { getLang } from '../texts/language.ts';

/** A line of dialogue. A plain string is used for every language. */
export type DialogueLine = string | { readonly ko: string; readonly en: string; readonly ja?: string };
/** A list with at least one line. */
export type DialogueLines = readonly [DialogueLine, ...DialogueLine[]];

/**
 * The facts about the company that a character can speak about. A `condition` is never true when a field that it needs is
 * missing.
 */
export interface DialogueContext {
  /** The newest row of the flight log. */
  readonly lastFlight?: {
    readonly landing_grade?: string;
    readonly distance_nm?: number;
    readonly weather_cat?: string | null;
    readonly mission_type?: string | null;
    /** The range of the aircraft that made this flight. */
    readonly aircraft_range_nm?: number;
  };
  /** The two newest flights, the newest first. */
  readonly recentFlights?: readonly { readonly net_earned: number }[];
  readonly reputation?: number;
  /** All three values are in hours. */
  readonly maintenance?: {
    readonly hobbsHours: number;
    readonly lastMaintenanceAt: number;
    readonly maintenanceIntervalHours: number;
  };
  readonly staff?: {
    readonly hasStrike: boolean;
    readonly hasOverdue: boolean;
    readonly hasLowLoyalty: boolean;
    readonly hasInactive: boolean;
  };
  /** Both amounts are in dollars. */
  readonly finance?: { readonly balance: number; readonly weeklyExpense: number };
  /** How many aircraft the company has, and how many it can have. */
  readonly aircraftSlot?: { readonly used: number; readonly capacity: number };
}

export interface DialogueSet {
  /** The lines for when a screen opens and there is nothing special to say. */
  readonly IDLE: DialogueLines;
  readonly CLICK: DialogueLines;
  readonly WEATHER?: Readonly<Record<FlightCategory, DialogueLines>>;
  /** The lines for special occasions. The first occasion whose `condition` holds is taken. */
  readonly CONDITIONAL?: readonly {
    readonly condition: (context: DialogueContext) => boolean;
    readonly lines: DialogueLines;
  }[];
}

/**
 * The position of the last spoken line in its list, or -1 before the first line. Several lists of one screen can share this
 * memory.
 */
interface LineMemory {
  current: number;
}

/**
 * Returns a random line in the player's language. Two lines in a row never have the same position in their lists, unless a list
 * has only one line.
 */
export const pickRandom = (lines: DialogueLines, memory: LineMemory): string => {
  const draw = (): number => Math.floor(Math.random() * lines.length);
  let index = draw();
  while (lines.length > 1 && index === memory.current) index = draw();
  memory.current = index;
  const line = lines[index] ?? lines[0];
  return typeof line === 'string' ? line : (line[getLang()] ?? line.ko);
};

/** Returns the lines of the first special occasion whose `condition` is true. */
export const findOccasionLines = ({ CONDITIONAL = [] }: DialogueSet, context: DialogueContext): DialogueLines | undefined =>
  CONDITIONAL.find(({ condition }) => condition(context))?.lines;

/**
 * Returns the lines for when a screen opens: about a special occasion, else about the weather if it is given, else small talk.
 */
export const findOpeningLines = (set: DialogueSet, context: DialogueContext, weather?: FlightCategory): DialogueLines =>
  findOccasionLines(set, context) ?? (weather && set.WEATHER?.[weather]) ?? set.IDLE;

/** Returns a random line that suits the company's situation, without regard to the weather. */
export const resolveDialogue = (set: DialogueSet, context: DialogueContext, memory: LineMemory): string =>
  pickRandom(findOpeningLines(set, context), memory);
