/** Players of the same hub, and popular hubs. */
import type { Texts } from '../lookUp.ts';

export const hubCommunity = {
  hc_level_value: { ko: 'Lv. {n}', en: 'Lv. {n}', ja: 'Lv. {n}' },
  hc_user_count: { ko: '{n}명', en: '{n} users', ja: '{n}人' },
  hc_total: { ko: '전체 {n}명', en: '{n} users total', ja: '合計{n}人' },
  hc_error: { ko: '조회하지 못했습니다.', en: 'Unable to load results.', ja: '取得できませんでした。' },
} satisfies Texts;
