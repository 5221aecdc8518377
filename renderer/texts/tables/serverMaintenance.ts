/** The notice before the game server goes down. */
import type { Texts } from '../lookUp.ts';

export const serverMaintenance = {
  server_maintenance_cancelled: {
    ko: '점검 예약이 취소되었습니다. 이미 처리된 의뢰 정산은 유지됩니다.',
    en: 'Maintenance was cancelled. Any mission settlement already processed is retained.',
    ja: 'メンテナンスはキャンセルされました。処理済みの依頼精算は保持されます。',
  },
  server_maintenance_remaining: {
    ko: '점검 시작까지 {time}',
    en: 'Maintenance starts in {time}',
    ja: 'メンテナンス開始まで {time}',
  },
  server_maintenance_at: {
    ko: '서버 점검 시작: {time}',
    en: 'Server maintenance starts: {time}',
    ja: 'サーバーメンテナンス開始：{time}',
  },
  server_maintenance_settling: {
    ko: '진행 중인 의뢰를 현재 진행률에 따라 정산하고 있습니다. 정산이 끝나면 앱이 자동으로 종료됩니다.',
    en: 'Settling your active mission based on its current progress. The app will close automatically after settlement.',
    ja: '進行中の依頼を現在の進行率に応じて精算しています。精算後、アプリは自動終了します。',
  },
  server_maintenance_completed: {
    ko: '점검으로 의뢰가 자동 완료되었습니다.',
    en: 'Your mission was completed automatically for maintenance.',
    ja: 'メンテナンスのため依頼が自動完了しました。',
  },
  server_maintenance_result: {
    ko: '진행률 {percent}% · 지급 보상 {cash} · 획득 경험치 {xp} XP',
    en: 'Progress {percent}% · Reward {cash} · Experience {xp} XP',
    ja: '進行率 {percent}% · 報酬 {cash} · 獲得経験値 {xp} XP',
  },
  server_maintenance_failed: {
    ko: '의뢰 정산을 확인하지 못했습니다. 의뢰와 재시도 정보를 보관했으며, 아직 앱을 자동 종료하지 않습니다.',
    en: 'Mission settlement could not be confirmed. Your mission and retry information are retained. The app will stay open.',
    ja: '依頼の精算を確認できませんでした。依頼と再試行情報は保持され、アプリはまだ自動終了しません。',
  },
  server_maintenance_expected_end: {
    ko: '점검 종료 예상시간: {time}',
    en: 'Estimated maintenance end: {time}',
    ja: 'メンテナンス終了予定：{time}',
  },
} satisfies Texts;
