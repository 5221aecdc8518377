/** The texts about items and the inventory. */
import type { TextTable } from '../findText.ts';

export const items = {
  item_type_general: { ko: '일반', en: 'General', ja: '一般' },
  item_type_regional: { ko: '특산품', en: 'Regional', ja: '特産品' },
  item_type_blueprint: { ko: '도면', en: 'Blueprint', ja: '設計図' },
  item_type_limited: { ko: '한정', en: 'Limited', ja: '限定' },
  item_set_suffix: { ko: '세트', en: 'Set', ja: 'セット' },
  item_grade_suffix: { ko: '등급', en: 'Grade', ja: 'グレード' },
  item_qty_owned: { ko: '보유', en: 'Owned', ja: '所持' },
  item_sell_price: { ko: '판매가', en: 'Sell Price', ja: '売却価格' },
  item_effect: { ko: '효과', en: 'Effect', ja: '効果' },
  item_bp_owned_unit: { ko: '종 보유', en: ' types owned', ja: '種所持' },
  item_bp_complete: { ko: '✓ 세트 완성!', en: '✓ Set Complete!', ja: '✓ セット完成！' },
  item_grade_basis: { ko: '(등급 기준가)', en: '(grade price)', ja: '（グレード価格）' },
  item_action_sell_prefix: { ko: '판매 ', en: 'Sell ', ja: '売却 ' },
  item_no_action: {
    ko: '사용하거나 판매할 수 없는 아이템입니다.',
    en: 'This item cannot be used or sold.',
    ja: '使用も売却もできないアイテムです。',
  },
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
  item_sell_qty_title: { ko: '수량 선택', en: 'Select Quantity', ja: '数量選択' },
  item_sell_qty_total: { ko: '합계', en: 'Total', ja: '合計' },
  item_sell_qty_confirm: { ko: '판매', en: 'Sell', ja: '売却' },
  item_sell_qty_cancel: { ko: '취소', en: 'Cancel', ja: 'キャンセル' },
  inv_title: { ko: '🎒 인벤토리', en: '🎒 Inventory', ja: '🎒 インベントリ' },
  inv_count_suffix_one: { ko: '개 보유', en: ' item', ja: '個所持' },
  inv_count_suffix: { ko: '개 보유', en: ' items', ja: '個所持' },
  inv_filter_all: { ko: '전체', en: 'All', ja: 'すべて' },
  inv_empty_category: {
    ko: '이 분류에 해당하는 아이템이 없습니다.',
    en: 'No items in this category.',
    ja: 'この種類のアイテムはありません。',
  },
  inv_select_hint: {
    ko: '아이템을 선택하면 상세 정보가 표시됩니다.',
    en: 'Select an item to view details.',
    ja: 'アイテムを選択すると詳細が表示されます。',
  },
} satisfies TextTable;
