/** The texts of the notice before the game server shuts down. */
import type { TextTable } from '../findText.ts';

export const serverMaintenance = {
  server_maintenance_recovered: {
    ko: '지난 점검 때 진행 중이던 의뢰의 정산이 완료되었습니다.',
    en: 'The mission you were flying when the last maintenance began has now been settled.',
    ja: '前回のメンテナンス時に進行中だった依頼の精算が完了しました。',
  },
  server_maintenance_cancelled: {
    ko: '점검 예약이 취소되었습니다. 이미 처리된 의뢰 정산은 유지됩니다.',
    en: 'Maintenance was cancelled. Any mission settlement already processed is retained.',
    ja: 'メンテナンスはキャンセルされました。処理済みの依頼精算は保持されます。',
  },
  server_maintenance_notice: {
    ko: '점검 시작 5분 전에 진행 중인 의뢰를 진행률에 따라 정산하고 앱을 종료합니다.',
    en: 'Five minutes before maintenance, your active mission is settled based on its progress, and the app closes.',
    ja: 'メンテナンス開始の5分前に、進行中の依頼を進行率に応じて精算し、アプリを終了します。',
  },
  server_maintenance_ack: { ko: '확인', en: 'OK', ja: 'OK' },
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
  server_maintenance_checkride: {
    ko: '점검으로 레이팅 시험이 중단되었습니다. 점검이 끝난 뒤 다시 응시해 주세요.',
    en: 'Your check ride was stopped for maintenance. Please take it again afterwards.',
    ja: 'メンテナンスのためレーティング試験は中断されました。終了後にもう一度受験してください。',
  },
  server_maintenance_failed: {
    ko: '의뢰 정산을 확인하지 못했습니다. 의뢰와 재시도 정보를 보관했으며, 아직 앱을 자동 종료하지 않습니다.',
    en: 'Mission settlement could not be confirmed. Your mission and retry information are retained. The app will stay open.',
    ja: '依頼の精算を確認できませんでした。依頼と再試行情報は保持され、アプリはまだ自動終了しません。',
  },
  server_maintenance_retry: { ko: '다시 시도', en: 'Retry', ja: '再試行' },
  server_maintenance_auto_close: {
    ko: '잠시 후 앱이 자동으로 종료됩니다.',
    en: 'The app will close shortly.',
    ja: 'まもなくアプリは自動終了します。',
  },
  server_maintenance_expected_end: {
    ko: '점검 종료 예상시간: {time}',
    en: 'Estimated maintenance end: {time}',
    ja: 'メンテナンス終了予定：{time}',
  },
  server_maintenance_end_unknown: {
    ko: '점검 종료 예상시간: 미정',
    en: 'Estimated maintenance end: not yet known',
    ja: 'メンテナンス終了予定：未定',
  },
  server_maintenance_active_title: { ko: '서버 점검 중', en: 'Server Under Maintenance', ja: 'サーバーメンテナンス中' },
  server_maintenance_active_notice: {
    ko: '점검이 끝난 뒤 다시 접속해 주세요. 확인을 누르면 앱이 종료됩니다.',
    en: 'Please come back when maintenance is over. Press OK to close the app.',
    ja: 'メンテナンス終了後にもう一度接続してください。OKを押すとアプリが終了します。',
  },
  server_maintenance_title: { ko: '서버 점검 안내', en: 'Server Maintenance', ja: 'サーバーメンテナンスのお知らせ' },
  // This text must not say that the program closes, because it is also shown when the maintenance has been cancelled.
  server_maintenance_closing: {
    ko: '정산할 의뢰가 없습니다.',
    en: 'There is no mission to settle.',
    ja: '精算する依頼はありません。',
  },
} satisfies TextTable;
