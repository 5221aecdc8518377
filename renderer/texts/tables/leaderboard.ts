/** The leaderboard. */
import type { Texts } from '../lookUp.ts';

export const leaderboard = {
  lb_rank_suffix: { ko: '위', en: '', ja: '位' },
  lb_unit_missions: { ko: '건', en: '', ja: '件' },
  lb_locked: { ko: '리더보드가 곧 열립니다', en: 'Leaderboard opening soon', ja: 'リーダーボードは近日公開' },
} satisfies Texts;
