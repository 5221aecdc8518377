/** The item shop of an airport and what its keeper says. */
import type { Texts } from '../lookUp.ts';

export const shop = {
  sht_slots_info: { ko: '오늘의 진열품 {n}종', en: '{n} items today', ja: '本日の商品 {n}種' },
  sht_owned: { ko: '보유: {n}개', en: 'Owned: {n}', ja: '所持: {n}個' },
  sht_stock: { ko: '재고: {n}개', en: 'Stock: {n}', ja: '在庫: {n}個' },
  sht_buy_no_bal: { ko: '잔액 부족', en: 'Insufficient funds', ja: '残高不足' },
  sht_qty_label: { ko: '보유 수량: {n}개', en: 'Qty: {n}', ja: '所持数: {n}個' },
  sht_sell_all: { ko: '전체 판매 — 합계 ${total}', en: 'Sell All — Total ${total}', ja: '一括売却 — 合計 ${total}' },
} satisfies Texts;
