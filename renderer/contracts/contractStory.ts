/** Writes the story behind a contract in the player's language, or a general text if a value for the story is missing. */
import type { Language } from '../../rules/records/columnTypes.ts';
import type { MissionType } from '../../rules/records/mission.ts';
import { anyObject, either, fits, number, parseAndCheckJson, shapeWithFields, text } from '../../rules/valueShapes.ts';
import { getLang } from '../texts/language.ts';
import { contractBriefs } from '../texts/tables/contractBriefs.ts';
import { contracts } from '../texts/tables/contracts.ts';
import {
  COMPETITIVE_CARGO_NAMES,
  COMPETITIVE_CARGO_PURPOSES,
  LEGACY_PASSENGER_SUBJECT_NAMES,
} from './cargoAndPassengerGroupNames.ts';
import {
  airportVariables,
  issuerName,
  NO_VALUE,
  PREVIOUS_ENGLISH_PASSENGER_SUBJECT_NAMES,
  PREVIOUS_JAPANESE_PASSENGER_SUBJECT_NAMES,
  type StoryAirport,
  type StoryPlaceholderValues,
} from './contractStoryPlaceholders.ts';

export interface ContractStoryInput {
  readonly templateId: string;
  readonly generationVarsJson: string | null;
  readonly missionType: MissionType;
  readonly depAirport: StoryAirport;
  readonly arrAirport: StoryAirport;
  /**
   * If this is left out, the language from `getLang` is used.
   */
  readonly language?: Language;
}

/**
 * No field is ever null: `client` and `payload` fall back to `NO_VALUE` independently of each
 * other, and `body` to the general text.
 */
interface ScenarioBrief {
  readonly client: string;
  readonly payload: string;
  readonly body: string;
}

/**
 * Korean needs no entry, since `localizedVariables` returns before it looks here.
 */
const previousNames = { en: PREVIOUS_ENGLISH_PASSENGER_SUBJECT_NAMES, ja: PREVIOUS_JAPANESE_PASSENGER_SUBJECT_NAMES };

const variable = either(text, number);

/** Reads the values for the story's placeholders, as the server has sent them. Returns null when there are none. */
const parseTemplateVariables = (raw: string | null | undefined): StoryPlaceholderValues | null => {
  const variables = parseAndCheckJson(raw, shapeWithFields({ template_variables: anyObject }))?.template_variables;
  // When the caller gets null, it shows a general text.
  if (!variables) return null;
  // A value that is neither text nor a number is dropped by itself, so the other values can still
  // be used.
  return Object.fromEntries(
    Object.entries(variables).filter((entry): entry is [string, string | number] => fits(variable, entry[1])),
  );
};

type Value = string | number | undefined;

/**
 * Replaces Korean names by those in `language`. The server's translation is preferred to that of
 * `cargoAndPassengerGroupNames.ts`.
 */
const localizedVariables = (variables: StoryPlaceholderValues, language: Language): StoryPlaceholderValues => {
  // The names without a language suffix are the Korean ones, so nothing has to be replaced.
  if (language === 'ko') return variables;
  const own = (name: string): Value => variables[`${name}_${language}`];
  // An id that is missing or unknown gives undefined. `Object.hasOwn` keeps an id such as
  // `constructor` from finding an inherited member.
  const entry = <Names>(names: Readonly<Record<string, Names>>, id: string): Names | undefined =>
    Object.hasOwn(names, String(variables[id])) ? names[String(variables[id])] : undefined;

  const group = entry(LEGACY_PASSENGER_SUBJECT_NAMES, 'subject_id')?.[language];
  // For `tour-group`, the sent name `Travel Agency Group Customers` equals the previous English
  // name, so the current name replaces it. A name such as `Guests` differs and is shown as sent.
  const isOutdated = own('subject_name') !== undefined && own('subject_name') === entry(previousNames[language], 'subject_id');
  const cargo = entry(COMPETITIVE_CARGO_NAMES, 'cargo_id');
  // If the client also owns the goods, the client's translated name is used for the owner.
  const isOwner = variables.cargo_owner_name === variables.issuer_name;
  const names: Readonly<Record<string, Value>> = {
    subject_name: isOutdated ? group : (own('subject_name') ?? group),
    cargo_type: own('cargo_type') ?? cargo?.type[language],
    cargo_owner_name: own('cargo_owner_name') ?? (isOwner ? issuerName(variables, language) : cargo?.owner[language]),
    purpose_label: own('purpose_label') ?? entry(COMPETITIVE_CARGO_PURPOSES, 'purpose_id')?.[language],
  };
  // Names without a translation have to be removed: an undefined value would overwrite the Korean
  // name in the spread below, and the story would then count as incomplete.
  const known = Object.entries(names).filter((named): named is [string, string | number] => named[1] !== undefined);
  return { ...variables, ...Object.fromEntries(known) };
};

/** Fills the template's placeholders. Returns null when a value is missing. */
const replaceVariables = (template: string, variables: StoryPlaceholderValues): string | null => {
  // The replacing can't stop halfway, so this remembers whether a value was missing. Missing means
  // undefined or empty text; the number 0 is a value and is written as `0`.
  let isWhole = true;
  const text = template.replace(/\{([a-z_]+)\}/g, (_, name: string) => {
    const value = String(variables[name] ?? '');
    isWhole &&= value !== '';
    return value;
  });
  return isWhole ? text : null;
};

const generalBrief = (missionType: MissionType, language: Language): string => {
  const keys = {
    PAX: 'cmp_scenario_fallback_pax',
    Cargo: 'cmp_scenario_fallback_cargo',
    VIP: 'cmp_scenario_fallback_vip',
    Charter: 'cmp_scenario_fallback_charter',
  } as const;
  // A mission type without a text of its own gets the most general one.
  const key = missionType in keys ? keys[missionType as keyof typeof keys] : 'cmp_scenario_fallback';
  return contracts[key][language];
};

const templateOf = (templateId: string, language: Language): string | undefined => {
  // The keys of the table have underscores: `competitive-charter-tour-group-001` is looked up as
  // `competitive_charter_tour_group_001`.
  const key = templateId.replaceAll('-', '_');
  // Accepts the table's own keys alone, so the id `constructor` counts as an unknown template.
  return Object.hasOwn(contractBriefs, key) ? contractBriefs[key as keyof typeof contractBriefs][language] : undefined;
};

export const renderCompetitiveScenarioBrief = (input: ContractStoryInput): ScenarioBrief => {
  const { missionType, language = getLang() } = input;
  const sent = parseTemplateVariables(input.generationVarsJson);
  // The airports are spread last, so their names win over values of the same name from the server.
  // An unknown airport gives empty names, which `replaceVariables` treats as missing.
  const variables = { ...localizedVariables(sent ?? {}, language), ...airportVariables(input.depAirport, input.arrAirport) };
  // Takes the values as sent, since `issuerName` chooses the language itself and falls back to the
  // Korean name.
  const client = issuerName(sent, language);
  // `Number` also accepts the count as text, so `"1"` gives the singular. A missing count becomes
  // NaN and takes the plural text, which then can't be filled.
  const paxKey = Number(sent?.required_pax) === 1 ? 'cmp_scenario_payload_pax_one' : 'cmp_scenario_payload_pax';
  const payloadKey = missionType === 'Cargo' ? 'cmp_scenario_payload_cargo' : paxKey;
  const payload = replaceVariables(contracts[payloadKey][language], variables);
  const template = templateOf(input.templateId, language);
  // The story needs a known client and a complete payload even if its template mentions neither.
  // With an empty `required_pax`, `payload` is null, so the general text is shown although the
  // template exists.
  const body = template && sent && client !== NO_VALUE && payload ? replaceVariables(template, variables) : null;
  return { client, payload: payload ?? NO_VALUE, body: body ?? generalBrief(missionType, language) };
};

/**
 * The client and the payload are worked out here too, because the choice of the body depends on
 * them.
 */
export const renderCompetitiveScenarioText = (input: ContractStoryInput): string => renderCompetitiveScenarioBrief(input).body;
