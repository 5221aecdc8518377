import { afterEach, describe, expect, test, vi } from 'vitest';
import { findText, type TranslatedText } from './findText.ts';
import { getLang } from './language.ts';
import { getEmpIntro, getEmpName, getItemDescription, getItemName, getSkillName } from './staffAndItemNames.ts';
import { type TextKey, t, texts } from './texts.ts';

const store = (settings: string | null) => vi.stubGlobal('localStorage', { getItem: () => settings });
const speak = (language: string) => store(JSON.stringify({ language }));
afterEach(() => vi.unstubAllGlobals());

const entries: [string, TranslatedText][] = Object.entries(texts);
const placeholders = (text: string) => [...new Set(text.match(/\{\w+\}/g))].sort();

// Screens write a value directly before or after these texts. Each "·" marks a side on which the text must have a space.
const joined = {
  ko: `
    ·mls_depart_suffix mls_total_prefix· mls_skip_pre· ·mls_rating_exam ·mls_rating_desc ·mls_local_dispatcher
    mds_pax_unit· ·mds_coupon_fuel_mid ·mas_dist_unit mas_dist_total_pre· mas_pax_unit· ·mas_criteria_arrive_post
    ·mas_criteria_takeoff_post mas_abandon_pre· mas_wrong_cat_pre· ·mas_wrong_cat_mid· mas_cr_fail_2a·
    ·mas_cr_fail_2b mas_cancelled_pre· ·mas_modal_disc_sfx ·mas_modal_passive ·mas_modal_skill ·mas_ai_passive
    mas_ai_remaining· ·mas_metar_nearest ·cp_loan_limit_pre ·cp_popup_role_suffix· ·cp_pilot_reassign
    ·cp_pilot_already_assigned ·cp_relocation_paid map_confirm_with_ac· item_action_sell_prefix·
    ·stf_resign_risk_extra ·stf_email_levelup_suffix`,
  en: `
    ·mls_depart_suffix ·mls_total_suffix ·mls_hop_unit mls_skip_pre· ·mls_rating_exam ·mls_rating_desc
    ·mls_local_dispatcher ·mds_pax_unit· ·mds_coupon_fuel_mid ·mas_dist_unit mas_dist_total_pre· ·mas_pax_unit·
    ·mas_criteria_arrive_post ·mas_criteria_takeoff_post mas_abandon_pre· mas_wrong_cat_pre· ·mas_wrong_cat_mid·
    mas_cr_fail_2a· mas_cancelled_pre· ·mas_modal_disc_sfx ·mas_modal_passive ·mas_modal_skill ·mas_ai_passive
    mas_ai_remaining· ·mas_metar_nearest ·cp_loan_limit_pre ·cp_popup_role_suffix· ·cp_pilot_reassign
    ·cp_pilot_already_assigned ·cp_relocation_paid ·hgr_hubmove_ai_active ·map_toast_moved ·map_confirm_with_ac·
    ·item_bp_owned_unit item_action_sell_prefix· ·inv_count_suffix ·stf_resign_risk_extra stf_fire_pre·
    ·stf_email_levelup_suffix ·main_dash_flights_unit ·cs_aircraft_types_unit
    ·cs_airports_unit ·cs_flights_unit ·log_records_unit`,
  ja: `
    ·mls_depart_suffix mls_total_prefix· ·mls_rating_exam ·mls_rating_desc ·mls_local_dispatcher
    ·mds_coupon_fuel_mid ·mas_dist_unit mas_dist_total_pre· ·mas_criteria_arrive_post ·mas_criteria_takeoff_post
    mas_abandon_pre· ·mas_abandon_post mas_wrong_cat_pre· ·mas_wrong_cat_mid· mas_cr_fail_2a· ·mas_cr_fail_2b
    ·mas_modal_disc_sfx ·mas_modal_passive ·mas_modal_skill ·mas_ai_passive ·mas_metar_nearest ·cp_loan_limit_pre
    ·cp_popup_role_suffix· ·cp_pilot_reassign ·cp_pilot_already_assigned item_action_sell_prefix·
    ·stf_resign_risk_extra ·stf_email_levelup_suffix`,
};

describe('in every language, the texts have the placeholders, spaces and phrases that the code expects', () => {
  test('a text has the same placeholders in all three languages', () => {
    const uneven = entries.filter(([, { ko, en, ja }]) => new Set([ko, en, ja].map((text) => `${placeholders(text)}`)).size > 1);
    expect(uneven).toEqual([]);
  });

  test.each(['ko', 'en', 'ja'] as const)(
    'no two cargo labels are equal in the language "%s", because a stored label must lead back to its key',
    (language) => {
      const labels = entries.filter(([key]) => key.startsWith('cargo_item_')).map(([, text]) => text[language]);
      expect(labels.filter((label, at) => labels.indexOf(label) !== at)).toEqual([]);
      expect(labels).not.toHaveLength(0);
    },
  );

  test.each(['ko', 'en', 'ja'] as const)(
    'in the language "%s", texts beside a value have a space exactly where they need one',
    (language) => {
      const glued = joined[language].match(/\S+/g)?.filter((piece) => {
        const text = texts[piece.replaceAll('·', '') as TextKey][language];
        return text.startsWith(' ') !== piece.startsWith('·') || text.endsWith(' ') !== piece.endsWith('·');
      });
      expect(glued).toEqual([]);
    },
  );

  test('every Japanese mail from a mechanic contains the phrase that `formatMaintenanceEmailBody` shortens when a team writes', () => {
    const signed = entries.filter(([, { ja }]) => ja.includes('{mech}'));
    expect(signed.filter(([, { ja }]) => !ja.includes('整備士の{mech}です。'))).toEqual([]);
  });
});

describe('texts are in the language that the player has chosen', () => {
  test.each([null, 'not JSON', '5', 'null', '{}', '{"language":""}', '{"language":"EN"}', '{"language":"fr"}'])(
    'with the stored settings %s, the language is Korean',
    (settings) => {
      speak('en');
      expect(getLang()).toBe('en');
      store(settings);
      expect(getLang()).toBe('ko');
    },
  );

  test("texts are Korean when the storage can't be read", () => {
    vi.stubGlobal('localStorage', undefined);
    expect(t('lb_rank_suffix')).toBe('위');
  });

  test('after a change of the language, the very next text is in the new language', () => {
    speak('ko');
    expect(t('hgr_tab_onair')).toBe('비행 중');
    speak('ja');
    expect(t('hgr_tab_onair')).toBe('飛行中');
  });
});

describe('a text is found by its key', () => {
  test("an empty translation stays empty, and isn't replaced by its key", () => {
    speak('en');
    expect(t('lb_rank_suffix')).toBe('');
  });

  test.each(['nowhere', 'constructor', '__proto__'])('the unknown key "%s" is shown instead of a text', (key) => {
    expect(t(key as TextKey)).toBe(key);
    expect(findText({}, key)).toBe(key);
  });
});

describe("names and descriptions from the database are shown in the player's language", () => {
  test.each([
    ['ja', getSkillName, { name: '스킬', name_ingame: 'Skill', name_jp: '' }, ''],
    ['ja', getSkillName, { name: '스킬', name_ingame: 'Skill' }, 'Skill'],
    ['ko', getSkillName, { name_ingame: 'Skill' }, ''],
    ['en', getEmpName, { name_kr: '박미나' }, undefined],
    ['ja', getEmpName, { name: 'Mina Park', name_kr: '박미나', name_jp: '' }, '박미나'],
    ['ko', getEmpName, { name: 'Mina Park' }, 'Mina Park'],
    ['ko', getItemName, { name_en: 'Kimchi' }, undefined],
    ['ja', getItemName, { name_en: 'Kimchi', name_kr: '김치' }, 'Kimchi'],
    ['en', getItemDescription, { description: '미션 보상, 미션 경험치', description_en: '' }, '의뢰 보상, 의뢰 경험치'],
    ['en', getEmpIntro, { intro: 'AI AIR AI-X, AI기장의 미션' }, 'AIR -X, 기장의 의뢰'],
  ] as const)(
    'in the language "%s", the function %o turns the database record %j into the text "%s"',
    (language, pick, record, name) => {
      speak(language);
      expect((pick as (record: object) => unknown)(record)).toBe(name);
    },
  );
});
