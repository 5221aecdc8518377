/** The player's own page: career, logbook, skills. */
import type { Texts } from '../lookUp.ts';

export const player = {
  cs_aircraft_type_unit: { ko: '종', en: ' type', ja: '機種' },
  cs_aircraft_types_unit: { ko: '종', en: ' types', ja: '機種' },
  cs_airports_unit: { ko: '곳', en: ' airports', ja: '箇所' },
  cs_flights_unit: { ko: '회', en: ' flights', ja: '回' },
  cs_syncing: { ko: 'WLAA 동기화 중', en: 'Syncing with WLAA', ja: 'WLAA同期中' },
  log_records_unit: { ko: '개 기록', en: ' records', ja: '件の記録' },
} satisfies Texts;
