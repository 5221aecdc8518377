/** The inbox. */
import type { Texts } from '../lookUp.ts';

export const inbox = {
  email_unread_badge: { ko: '미읽음 {n}', en: '{n} unread', ja: '未読 {n}' },
  email_reward_failed: {
    ko: '보상 수령에 실패했습니다. 다시 시도해 주세요.',
    en: 'Could not claim the reward. Please try again.',
    ja: '報酬を受け取れませんでした。もう一度お試しください。',
  },
} satisfies Texts;
