/** The texts about players of the same hub, and about popular hubs. */
import type { TextTable } from '../findText.ts';

export const hubPlayers = {
  hc_self: { ko: '나', en: 'YOU', ja: 'あなた' },
  hc_popular_summary: { ko: '허브 유저 수 TOP 10', en: 'TOP 10 by hub user count', ja: 'ユーザー数の多いハブ TOP 10' },
  hc_level_value: { ko: 'Lv. {n}', en: 'Lv. {n}', ja: 'Lv. {n}' },
  hc_user_count: { ko: '{n}명', en: '{n} users', ja: '{n}人' },
  hc_user_count_one: { ko: '{n}명', en: '{n} user', ja: '{n}人' },
  hc_title: { ko: '👥 허브 커뮤니티', en: '👥 Hub Community', ja: '👥 ハブコミュニティ' },
  hc_same: { ko: '같은 허브', en: 'Same hub', ja: '同じハブ' },
  hc_popular: { ko: '인기 허브', en: 'Popular hubs', ja: '人気のハブ' },
  hc_total: { ko: '전체 {n}명', en: '{n} users total', ja: '合計{n}人' },
  hc_total_one: { ko: '전체 {n}명', en: '{n} user total', ja: '合計{n}人' },
  hc_loading: { ko: '불러오는 중…', en: 'Loading…', ja: '読み込み中…' },
  hc_error: { ko: '조회하지 못했습니다.', en: 'Unable to load results.', ja: '取得できませんでした。' },
  hc_retry: { ko: '다시 시도', en: 'Retry', ja: '再試行' },
  hc_empty_same: {
    ko: '이 허브를 지정한 유저가 없습니다.',
    en: 'No users have designated this hub.',
    ja: 'このハブを指定したユーザーはいません。',
  },
  hc_empty_popular: { ko: '지정된 허브가 없습니다.', en: 'No designated hubs.', ja: '指定されたハブはありません。' },
  hc_airport: { ko: '공항', en: 'Airport', ja: '空港' },
} satisfies TextTable;
