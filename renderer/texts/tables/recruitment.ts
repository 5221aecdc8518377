/** Recruiting, and sharing the result. */
import type { Texts } from '../lookUp.ts';

export const recruitment = {
  gacha_multi_new_tag: { ko: 'NEW', en: 'NEW', ja: 'NEW' },
  gacha_role_unit: { ko: '명', en: '', ja: '名' },
  gacha_recruit_title: { ko: '{role} 채용', en: '{role} Recruitment', ja: '{role} 採用' },
  gacha_pending_contract_title: { ko: '완료되지 않은 직원 계약', en: 'Unfinished employee contract', ja: '未完了の従業員契約' },
  gacha_request_failed: {
    ko: '모집 요청을 완료하지 못했습니다. 오류를 확인하고 다시 시도해주세요.',
    en: 'Recruitment could not be completed. Check the error and try again.',
    ja: '募集を完了できませんでした。エラーを確認して再試行してください。',
  },
  gacha_pending_contract_retry: { ko: '계약 재시도', en: 'Retry contract', ja: '契約を再試行' },
  gacha_pending_contract_error: {
    ko: '계약 상태를 확인하지 못했습니다. 연결 후 다시 시도해주세요.',
    en: 'Could not verify the contract status. Try again after reconnecting.',
    ja: '契約状態を確認できませんでした。再接続後にお試しください。',
  },
  gacha_cash_earned: { ko: '${n} 획득', en: '${n} received', ja: '${n} 獲得' },
  share_recruit_headline: { ko: '새로운 직원 합류!', en: 'WELCOME ABOARD!', ja: '新しいスタッフが仲間入り！' },
  share_image_failed: {
    ko: '공유 이미지를 만들지 못했습니다.',
    en: 'Could not create the share image.',
    ja: 'シェア画像を作成できませんでした。',
  },
  share_open_x: { ko: 'X', en: 'X', ja: 'X' },
  share_open_threads: { ko: 'Threads', en: 'Threads', ja: 'Threads' },
  share_open_facebook: { ko: 'Facebook', en: 'Facebook', ja: 'Facebook' },
  share_action_failed: {
    ko: '작업을 완료하지 못했습니다. 다시 시도해 주세요.',
    en: 'Could not complete this action. Please try again.',
    ja: '操作を完了できませんでした。もう一度お試しください。',
  },
} satisfies Texts;
