/** The texts about promoting staff and exchanging their skills. */
import type { TextTable } from '../findText.ts';

export const staffPromotion = {
  enh_tier_max: { ko: 'MAX', en: 'MAX', ja: 'MAX' },
  enh_already_max: { ko: '이미 최고 단계입니다 (4★).', en: 'Already at max tier (4★).', ja: 'すでに最高段階です（4★）。' },
  enh_skill_preview_label: { ko: '스킬 변화 미리 보기', en: 'Skill Change Preview', ja: 'スキル変化プレビュー' },
  enh_promote_card: { ko: '승급 (카드)', en: 'Promote (Card)', ja: '昇格（カード）' },
  enh_promote_manual: { ko: '승급 (매뉴얼)', en: 'Promote (Manual)', ja: '昇格（マニュアル）' },
  enh_card_cost: { ko: '카드 {n}장 소모', en: 'Uses {n} card(s)', ja: 'カード{n}枚消費' },
  enh_manual_cost: { ko: '매뉴얼 {n}개 소모', en: 'Uses {n} manual(s)', ja: 'マニュアル{n}個消費' },
  enh_upgrade_money_cost: { ko: '${cost} 소모', en: 'Costs ${cost}', ja: '${cost}消費' },
  enh_guaranteed_badge: { ko: '100% GUARANTEED', en: '100% GUARANTEED', ja: '100% GUARANTEED' },
  enh_chance_label: { ko: '성공률', en: 'chance', ja: '成功率' },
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
  enh_card_success: { ko: '승급에 성공했습니다! ✨', en: 'Promotion succeeded! ✨', ja: '昇格に成功しました！✨' },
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
  enh_manual_success: { ko: '승급에 성공했습니다! ✨', en: 'Promotion succeeded! ✨', ja: '昇格に成功しました！✨' },
  enh_manual_fail: {
    ko: '승급에 실패했습니다. (매뉴얼은 소모됨)',
    en: 'Promotion failed. (Manuals were still consumed)',
    ja: '強化に失敗しました。（マニュアルは消費されます）',
  },
  enh_swap_skill: { ko: '스킬 전환', en: 'Swap Skill', ja: 'スキル交換' },
  enh_swap_cost: { ko: '스킬 전환 비용', en: 'Skill reroll cost', ja: 'スキル交換費用' },
  enh_swap_success: { ko: '스킬을 전환했습니다! ✨', en: 'Skill swapped! ✨', ja: 'スキルを交換しました！✨' },
  enh_swap_fail: { ko: '스킬을 전환하지 못했습니다.', en: 'Could not swap the skill.', ja: 'スキルを交換できませんでした。' },
  enh_swap_choose_label: {
    ko: '전환할 스킬을 하나 선택하세요. (패시브 제외)',
    en: 'Choose one skill to change. (Passive skills excluded)',
    ja: '交換するスキルを1つ選択してください。（パッシブを除く）',
  },
  enh_swap_slot_guide: {
    ko: '첫 전환에 성공하면 대상 슬롯이 고정됩니다. 이후에는 그 슬롯의 스킬만 전환할 수 있습니다.',
    en: 'The target slot is locked after the first successful change. Only the skill in that slot can be changed afterward.',
    ja: '最初の交換に成功すると、対象スロットが固定されます。以降はそのスロットのスキルのみ交換できます。',
  },
  enh_skill_list_label: { ko: '보유 스킬', en: 'Skills Held', ja: '保有スキル' },
  enh_swap_candidates_label: { ko: '전환 후보', en: 'Swap Candidates', ja: '交換候補' },
  enh_swap_confirm: { ko: '무작위 스킬 전환', en: 'Random Skill Change', ja: 'ランダムに交換' },
  enh_cancel: { ko: '닫기', en: 'Close', ja: '閉じる' },
} satisfies TextTable;
