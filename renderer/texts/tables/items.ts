/** Items and the inventory. */
import type { Texts } from '../lookUp.ts';

export const items = {
  item_type_limited: { ko: '한정', en: 'Limited', ja: '限定' },
  item_set_suffix: { ko: '세트', en: 'Set', ja: 'セット' },
  item_grade_suffix: { ko: '등급', en: 'Grade', ja: 'グレード' },
  item_bp_owned_unit: { ko: '종 보유', en: ' types owned', ja: '種所持' },
  item_action_sell_prefix: { ko: '판매 ', en: 'Sell ', ja: '売却 ' },
  item_buy_failed: {
    ko: '아이템 구매에 실패했습니다.\n코드: {code}\n사유: {message}\n요청 ID: {requestId}',
    en: 'Item purchase failed.\nCode: {code}\nReason: {message}\nRequest ID: {requestId}',
    ja: 'アイテムの購入に失敗しました。\nコード: {code}\n理由: {message}\nリクエスト ID: {requestId}',
  },
  item_sell_failed: {
    ko: '아이템 판매에 실패했습니다. ({code})',
    en: 'Item sale failed. ({code})',
    ja: 'アイテムの売却に失敗しました。({code})',
  },
  inv_count_suffix: { ko: '개 보유', en: ' items', ja: '個所持' },
} satisfies Texts;
