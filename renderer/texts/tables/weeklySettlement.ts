/** The statement of the week. */
import type { Texts } from '../lookUp.ts';

export const weeklySettlement = {
  weekly_settlement_confirm_error: {
    ko: '확인 내용을 저장하지 못했습니다. 다시 확인해 주세요.',
    en: 'Could not save your confirmation. Please try again.',
    ja: '確認内容を保存できませんでした。もう一度確認してください。',
  },
} satisfies Texts;
