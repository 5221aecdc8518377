/** Promoting staff and exchanging their skills. */
import type { Texts } from '../lookUp.ts';

export const promotion = {
  enh_tier_max: { ko: 'MAX', en: 'MAX', ja: 'MAX' },
  enh_card_cost: { ko: '카드 {n}장 소모', en: 'Uses {n} card(s)', ja: 'カード{n}枚消費' },
  enh_manual_cost: { ko: '매뉴얼 {n}개 소모', en: 'Uses {n} manual(s)', ja: 'マニュアル{n}個消費' },
  enh_upgrade_money_cost: { ko: '${cost} 소모', en: 'Costs ${cost}', ja: '${cost}消費' },
  enh_guaranteed_badge: { ko: '100% GUARANTEED', en: '100% GUARANTEED', ja: '100% GUARANTEED' },
  enh_owned_card: {
    ko: '카드 보유 {owned} / 필요 {need}',
    en: 'Cards: {owned} owned / {need} required',
    ja: 'カード所持 {owned} / 必要 {need}',
  },
  enh_owned_manual: {
    ko: '매뉴얼 보유 {owned} / 필요 {need}',
    en: 'Manuals: {owned} owned / {need} required',
    ja: 'マニュアル所持 {owned} / 必要 {need}',
  },
  enh_quote_error: {
    ko: '비용을 확인하지 못했습니다. 다시 시도해 주세요.',
    en: 'Unable to load the cost. Please try again.',
    ja: '費用を確認できませんでした。もう一度お試しください。',
  },
  enh_request_error: {
    ko: '승급 요청을 완료하지 못했습니다. 결과를 확인한 뒤 다시 시도해 주세요.',
    en: 'Could not complete the promotion request. Check the result before trying again.',
    ja: '昇格リクエストを完了できませんでした。結果を確認してから再度お試しください。',
  },
  enh_card_fail: { ko: '카드가 부족합니다.', en: 'Not enough cards.', ja: 'カードが不足しています。' },
  enh_manual_fail: {
    ko: '승급에 실패했습니다. (매뉴얼은 소모됨)',
    en: 'Promotion failed. (Manuals were still consumed)',
    ja: '強化に失敗しました。（マニュアルは消費されます）',
  },
  enh_swap_fail: { ko: '스킬을 전환하지 못했습니다.', en: 'Could not swap the skill.', ja: 'スキルを交換できませんでした。' },
} satisfies Texts;
