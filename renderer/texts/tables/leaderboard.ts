/** The texts of the leaderboard. */
import type { TextTable } from '../findText.ts';

export const leaderboard = {
  lb_tab_assets: { ko: '총자산', en: 'Total Assets', ja: '総資産' },
  lb_tab_distance: { ko: '총 비행 거리', en: 'Total Distance', ja: '総飛行距離' },
  lb_tab_time: { ko: '총 비행 시간', en: 'Total Flight Time', ja: '総飛行時間' },
  lb_tab_missions: { ko: '완료한 의뢰', en: 'Missions Completed', ja: '完了した依頼' },
  lb_my_rank: { ko: '내 순위', en: 'My Rank', ja: '自分の順位' },
  lb_rank_suffix: { ko: '위', en: '', ja: '位' },
  lb_unit_missions: { ko: '건', en: '', ja: '件' },
  lb_loading: { ko: '불러오는 중...', en: 'Loading...', ja: '読み込み中...' },
  lb_locked: { ko: '리더보드가 곧 열립니다', en: 'Leaderboard opening soon', ja: 'リーダーボードは近日公開' },
} satisfies TextTable;
