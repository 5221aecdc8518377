/** The story of a contract in the player's language. Never half filled: what can't be told is replaced by a general one. */
import type { Language } from '../../../rules/records/columns.ts';
import type { MissionType } from '../../../rules/records/mission.ts';
import { getLang } from '../../texts/language.ts';
import { contractBriefs } from '../../texts/tables/contractBriefs.ts';
import { contracts } from '../../texts/tables/contracts.ts';
import {
  airportVariables,
  type BriefAirport,
  type BriefVariables,
  issuerName,
  NO_VALUE,
  PREVIOUS_ENGLISH_PASSENGER_SUBJECT_NAMES,
  PREVIOUS_JAPANESE_PASSENGER_SUBJECT_NAMES,
} from './briefVariables.ts';

export interface BriefInput {
  readonly templateId: string;
  readonly generationVarsJson: string | null;
  readonly missionType: MissionType;
  readonly depAirport: BriefAirport;
  readonly arrAirport: BriefAirport;
  readonly language?: Language;
}

export interface ScenarioBrief {
  readonly client: string;
  readonly payload: string;
  readonly body: string;
}

/** The present names of groups that the server used to call otherwise. */
const renamedGroups: Readonly<Record<string, Readonly<{ en: string; ja: string }>>> = {
  'tour-group': { en: 'Tour Group Passengers', ja: '旅行会社の団体ツアー客' },
  'airline-recovery-group': { en: 'Passengers from Cancelled Flights', ja: '欠航便の乗客' },
  'stranded-connection-group': {
    en: 'Passengers with Disrupted Connections',
    ja: '乗り継ぎ便の欠航で足止めされた乗客',
  },
  'sports-star-party': { en: 'Key Athletes and Entourage', ja: '主力選手および随行員' },
  'mobile-maintenance-team': { en: 'Mobile Maintenance Team', ja: '出張整備技術チーム' },
  'schedule-recovery-group': { en: 'Schedule-Recovery Passengers', ja: '運航スケジュールの乱れで足止めされた乗客' },
  'government-working-team': { en: 'Government Working Team', ja: '政府実務チーム' },
  'board-delegation': { en: 'Board Executive Delegation', ja: '取締役会の代表団' },
  'client-site-team': { en: 'Client-Site Deployment Team', ja: '顧客先への派遣チーム' },
};
const previousNames = { en: PREVIOUS_ENGLISH_PASSENGER_SUBJECT_NAMES, ja: PREVIOUS_JAPANESE_PASSENGER_SUBJECT_NAMES };

/** Null for anything that isn't a set of variables. */
export const parseTemplateVariables = (raw: string | null | undefined): BriefVariables | null => {
  try {
    const { template_variables: variables } = Object(JSON.parse(raw || 'null'));
    if (typeof variables !== 'object' || variables === null || Array.isArray(variables)) return null;
    return Object.fromEntries(
      Object.entries(variables).filter(
        (entry): entry is [string, string | number] => typeof entry[1] === 'string' || typeof entry[1] === 'number',
      ),
    );
  } catch {
    // The general story does without them.
    return null;
  }
};

/** Names without a suffix are Korean. */
const localizedVariables = (variables: BriefVariables, language: Language): BriefVariables => {
  if (language === 'ko') return variables;
  const own = Object.fromEntries(
    ['subject_name', 'cargo_type', 'cargo_owner_name', 'purpose_label'].flatMap((name) => {
      const value = variables[`${name}_${language}`];
      return value === undefined ? [] : [[name, value] as const];
    }),
  );
  const group = String(variables.subject_id ?? '');
  const isOutdated = own.subject_name !== undefined && own.subject_name === previousNames[language][group];
  const present = renamedGroups[group]?.[language];
  return { ...variables, ...own, ...(isOutdated && present && { subject_name: present }) };
};

/** Null when one of its values is missing. */
export const replaceVariables = (template: string, variables: BriefVariables): string | null => {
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
  const key = missionType in keys ? keys[missionType as keyof typeof keys] : 'cmp_scenario_fallback';
  return contracts[key][language];
};

const templateOf = (templateId: string, language: Language): string | undefined => {
  const key = templateId.replaceAll('-', '_');
  return Object.hasOwn(contractBriefs, key) ? contractBriefs[key as keyof typeof contractBriefs][language] : undefined;
};

export const renderCompetitiveScenarioBrief = (input: BriefInput): ScenarioBrief => {
  const { missionType, language = getLang() } = input;
  const sent = parseTemplateVariables(input.generationVarsJson);
  const variables = { ...localizedVariables(sent ?? {}, language), ...airportVariables(input.depAirport, input.arrAirport) };
  const client = issuerName(sent, language);
  const payloadKey = missionType === 'Cargo' ? 'cmp_scenario_payload_cargo' : 'cmp_scenario_payload_pax';
  const payload = replaceVariables(contracts[payloadKey][language], variables);
  const template = templateOf(input.templateId, language);
  const body = template && sent && client !== NO_VALUE && payload ? replaceVariables(template, variables) : null;
  return { client, payload: payload ?? NO_VALUE, body: body ?? generalBrief(missionType, language) };
};

export const renderCompetitiveScenarioText = (input: BriefInput): string => renderCompetitiveScenarioBrief(input).body;
