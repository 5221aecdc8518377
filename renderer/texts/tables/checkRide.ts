/** The texts about applying for the check ride of the next rating. */
import type { TextTable } from '../findText.ts';

export const checkRide = {
  crm_title: { ko: '조종사 레이팅 시험', en: 'Pilot Rating Check Ride', ja: '操縦士レーティング試験' },
  crm_owned: { ko: '보유', en: 'Held', ja: '取得済み' },
  crm_lv_need: { ko: 'Lv.{lv} 필요', en: 'Lv.{lv} req.', ja: 'Lv.{lv} 必要' },
  crm_lv_locked: { ko: 'Lv.{lv}', en: 'Lv.{lv}', ja: 'Lv.{lv}' },
  crm_free: { ko: '무료', en: 'Free', ja: '無料' },
  crm_apply: { ko: '응시', en: 'Apply', ja: '受験' },
  crm_confirm_fee: { ko: '${fee} 차감 확인', en: 'Deduct ${fee}?', ja: '${fee} 支払い確認' },
  crm_confirm_free: { ko: '확인', en: 'Confirm', ja: '確認' },
  crm_active_badge: {
    ko: '{name} 레이팅 시험 진행 중',
    en: '{name} Check Ride in progress',
    ja: '{name} レーティング試験 進行中',
  },
  crm_go_mission: { ko: '의뢰 탭에서 수락 →', en: 'Accept in Contracts tab →', ja: '依頼タブで受注 →' },
  crm_cancel: {
    ko: '시험 취소 (시험 장소 변경)',
    en: 'Cancel the check ride (change test location)',
    ja: '試験をキャンセル（試験場所の変更）',
  },
  crm_cancel_confirm: { ko: '정말 취소하시겠습니까?', en: 'Are you sure you want to cancel?', ja: '本当にキャンセルしますか？' },
  crm_airliner_aircraft: { ko: 'A320 계열 / B737 전용', en: 'A320 family / B737 only', ja: 'A320ファミリー / B737のみ' },
  crm_note: {
    ko: '* G-Force 2.5G 초과 시 불합격 · 환불 불가',
    en: '* Fail if G-Force exceeds 2.5G · No refund',
    ja: '* G-Force 2.5G超過で不合格 · 返金不可',
  },
  crm_err_level: { ko: '레벨 {lv} 이상 필요합니다.', en: 'Level {lv} or higher required.', ja: 'レベル {lv} 以上が必要です。' },
  crm_err_balance: { ko: '잔액이 부족합니다.', en: 'Insufficient funds.', ja: '残高が不足しています。' },
  crm_err_no_hub: { ko: '허브 공항이 설정되지 않았습니다.', en: 'Hub airport not set.', ja: 'ハブ空港が設定されていません。' },
  crm_err_no_dest: {
    ko: '적합한 목적지 공항을 찾을 수 없습니다.',
    en: 'No suitable destination airport found.',
    ja: '適切な目的地空港が見つかりません。',
  },
  crm_err_mission_active: {
    ko: '진행 중인 시험이 있습니다. 먼저 취소한 뒤 다시 응시하세요.',
    en: 'A check ride is already in progress. Cancel it before applying again.',
    ja: '進行中の試験があります。先に取り消してから再受験してください。',
  },
  crm_err_fee_not_paid: {
    ko: '응시료 납부가 확인되지 않았습니다.',
    en: 'The exam fee has not been confirmed.',
    ja: '受験料の納付が確認できませんでした。',
  },
  crm_err_rating_not_next: {
    ko: '지금 응시할 수 있는 레이팅이 아닙니다.',
    en: 'You cannot take this rating exam yet.',
    ja: '現在受験できるレーティングではありません。',
  },
  crm_err_generic: { ko: '오류가 발생했습니다.', en: 'An error occurred.', ja: 'エラーが発生しました。' },
} satisfies TextTable;
