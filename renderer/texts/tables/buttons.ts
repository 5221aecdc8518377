/** The texts of buttons that many screens share. */
import type { TextTable } from '../findText.ts';

export const buttons = {
  srv_action_locked: {
    ko: '서버 연결 후 이용할 수 있습니다',
    en: 'Available once connected to the server',
    ja: 'サーバー接続後にご利用いただけます',
  },
  common_edit: { ko: '✏\uFE0F 수정', en: '✏\uFE0F Edit', ja: '✏\uFE0F 編集' },
  common_change: { ko: '변경', en: 'Change', ja: '変更' },
  common_collapse: { ko: '접기 ▲', en: 'Collapse ▲', ja: '閉じる ▲' },
  common_expand_skills: { ko: '스킬 ▼', en: 'Skills ▼', ja: 'スキル ▼' },
  common_expand_detail: { ko: '상세 ▼', en: 'Details ▼', ja: '詳細 ▼' },
  common_view_all: { ko: '전체 보기', en: 'View All', ja: 'すべて見る' },
  common_map_login_required: {
    ko: '지도를 보려면 로그인해 주세요.',
    en: 'Please sign in to view the map.',
    ja: 'マップを見るにはログインしてください。',
  },
  common_cancel: { ko: '취소', en: 'Cancel', ja: 'キャンセル' },
  common_save: { ko: '저장', en: 'Save', ja: '保存' },
  common_settings: { ko: '설정', en: 'Settings', ja: '設定' },
  common_new_badge: { ko: '첫 방문', en: 'First Visit', ja: '初訪問' },
  common_close: { ko: '닫기', en: 'Close', ja: '閉じる' },
  btn_event: { ko: '🎉 이벤트', en: '🎉 Events', ja: '🎉 イベント' },
  tut_confirm: { ko: '확인', en: 'Got It', ja: 'OK' },
} satisfies TextTable;
