/** What the characters say, and how a line is chosen. */
import type { FlightCategory } from '../../rules/records/mission.ts';
import { getLang } from '../texts/language.ts';

/** A plain text is the same in every language. */
export type DialogueLine = string | { readonly ko: string; readonly en: string; readonly ja?: string };
/** Never empty. */
export type DialogueLines = readonly [DialogueLine, ...DialogueLine[]];

/** What a screen knows of the company. An occasion whose field is missing doesn't hold. */
export interface DialogueContext {
  /** The newest row of the flight log. */
  readonly lastFlight?: {
    readonly landing_grade?: string;
    readonly distance_nm?: number;
    readonly weather_cat?: string | null;
    readonly mission_type?: string | null;
    /** Of the aircraft that flew it. */
    readonly aircraft_range_nm?: number;
  };
  /** The two newest rows, newest first. */
  readonly recentFlights?: readonly { readonly net_earned: number }[];
  readonly reputation?: number;
  /** Hours. */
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
  /** Dollars. */
  readonly finance?: { readonly balance: number; readonly weeklyExpense: number };
  /** Fleet units. */
  readonly aircraftSlot?: { readonly used: number; readonly capacity: number };
}

export interface DialogueSet {
  /** When a screen opens, and whenever there is no better occasion. */
  readonly IDLE: DialogueLines;
  readonly CLICK: DialogueLines;
  readonly WEATHER?: Readonly<Record<FlightCategory, DialogueLines>>;
  /** The first that holds counts. */
  readonly CONDITIONAL?: readonly {
    readonly condition: (context: DialogueContext) => boolean;
    readonly lines: DialogueLines;
  }[];
}

/** The position of the last line, -1 before the first. A screen may use one for several lists. */
interface LineMemory {
  current: number;
}

/** In the player's language; never from the same position twice in a row. */
export const pickRandom = (lines: DialogueLines, memory: LineMemory): string => {
  const draw = (): number => Math.floor(Math.random() * lines.length);
  let index = draw();
  while (lines.length > 1 && index === memory.current) index = draw();
  memory.current = index;
  const line = lines[index] ?? lines[0];
  return typeof line === 'string' ? line : (line[getLang()] ?? line.ko);
};

/** Of the first occasion that holds. */
export const findOccasion = ({ CONDITIONAL = [] }: DialogueSet, context: DialogueContext): DialogueLines | undefined =>
  CONDITIONAL.find(({ condition }) => condition(context))?.lines;

/** When a screen opens. Without an occasion they speak of the weather, where it is told, else of anything. */
export const findOpeningLines = (set: DialogueSet, context: DialogueContext, weather?: FlightCategory): DialogueLines =>
  findOccasion(set, context) ?? (weather && set.WEATHER?.[weather]) ?? set.IDLE;

/** By the company's state alone. */
export const resolveDialogue = (set: DialogueSet, context: DialogueContext, memory: LineMemory): string =>
  pickRandom(findOpeningLines(set, context), memory);
