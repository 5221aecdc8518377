/** The texts of the weekly statement. */
import type { TextTable } from '../findText.ts';

export const weeklySettlement = {
  weekly_settlement_title: { ko: '주간 정산', en: 'Weekly Settlement', ja: '週間精算' },
  weekly_settlement_date: { ko: '정산일', en: 'Settled on', ja: '精算日' },
  weekly_settlement_total: { ko: '총 차감액', en: 'Total deducted', ja: '差引合計' },
  weekly_settlement_charged: {
    ko: '잔액에서 차감되었습니다.',
    en: 'Deducted from your cash balance.',
    ja: '残高から差し引かれました。',
  },
  weekly_settlement_expenses: { ko: '지출 내역', en: 'Expense breakdown', ja: '支出の内訳' },
  weekly_settlement_cash: { ko: '정산 후 잔액', en: 'Cash after settlement', ja: '精算後の残高' },
  weekly_settlement_note: {
    ko: '이 정산서는 우편함에서도 확인할 수 있습니다.',
    en: 'You can also find this statement in your mail.',
    ja: 'この明細は受信箱でも確認できます。',
  },
  weekly_settlement_negative: {
    ko: '정산 후 잔액이 마이너스가 되었습니다.',
    en: 'Your cash balance is negative after settlement.',
    ja: '精算後の残高がマイナスになりました。',
  },
  weekly_settlement_confirm_error: {
    ko: '확인 내용을 저장하지 못했습니다. 다시 확인해 주세요.',
    en: 'Could not save your confirmation. Please try again.',
    ja: '確認内容を保存できませんでした。もう一度確認してください。',
  },
  weekly_settlement_rent: { ko: '사무실 임대료', en: 'Office Rent', ja: 'オフィス賃料' },
  weekly_settlement_salary: { ko: '직원 급여', en: 'Staff Salaries', ja: 'スタッフ給与' },
} satisfies TextTable;
