/** What the simulator knows of an airport, and reporting a wrong one. */
import type { Texts } from '../lookUp.ts';

export const airports = {
  afm_failed: {
    ko: '공항 정보를 불러오지 못했습니다.',
    en: 'Could not load airport information.',
    ja: '空港情報を取得できませんでした。',
  },
  afm_transition_level: { ko: 'TL', en: 'TL', ja: 'TL' },
  afm_transition_altitude: { ko: 'TA', en: 'TA', ja: 'TA' },
  airport_report_title: { ko: 'Report Airport', en: 'Report Airport', ja: 'Report Airport' },
  airport_report_button: { ko: '🚩 Report Airport', en: '🚩 Report Airport', ja: '🚩 Report Airport' },
  airport_report_reason_not_found: { ko: '공항이 존재하지 않습니다', en: 'The airport does not exist', ja: '空港が存在しません' },
  airport_report_failed: {
    ko: '신고 제출에 실패했습니다. ({code})',
    en: 'Could not submit the report. ({code})',
    ja: '報告を送信できませんでした。({code})',
  },
} satisfies Texts;
