/** The main tab: navigation, dashboard, weather. */
import type { Texts } from '../lookUp.ts';

export const mainTab = {
  main_onair_badge: { ko: '비행 중', en: 'Flight in Progress', ja: '飛行中' },
  main_dash_title: { ko: 'DASHBOARD', en: 'DASHBOARD', ja: 'DASHBOARD' },
  main_dash_flights_unit: { ko: '회', en: ' FLTS', ja: '便' },
  main_dash_time_fmt: { ko: '{h}h {m}m', en: '{h}h {m}m', ja: '{h}時間{m}分' },
  wx_nearest_tip: {
    ko: '{icao}의 METAR 없음 — 인근 공항 기준',
    en: 'No METAR for {icao} — showing a nearby airport',
    ja: '{icao} のMETARなし — 近隣空港基準',
  },
} satisfies Texts;
