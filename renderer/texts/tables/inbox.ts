/** The texts around the player's mails. The mails themselves are in other tables. */
import type { TextTable } from '../findText.ts';

export const inbox = {
  email_title: { ko: '✉\uFE0F 우편함', en: '✉\uFE0F Inbox', ja: '✉\uFE0F 受信箱' },
  email_unread_badge: { ko: '미읽음 {n}', en: '{n} unread', ja: '未読 {n}' },
  email_delete_read: { ko: '🗑 읽은 메일 삭제', en: '🗑 Delete read', ja: '🗑 既読を削除' },
  email_empty: { ko: '받은 메일이 없습니다.', en: 'No messages.', ja: 'メールはありません。' },
  email_sender: { ko: '보낸 사람:', en: 'From:', ja: '差出人:' },
  email_no_select: { ko: '메일을 선택하세요.', en: 'Select a message.', ja: 'メールを選択してください。' },
  email_delete_btn: { ko: '🗑 삭제', en: '🗑 Delete', ja: '🗑 削除' },
  email_reward_claim: { ko: '받기', en: 'Claim', ja: '受け取る' },
  email_reward_claimed: { ko: '수령 완료', en: 'Claimed', ja: '受取済み' },
  email_reward_attachment: { ko: '보상', en: 'Reward', ja: '報酬' },
  email_reward_failed: {
    ko: '보상 수령에 실패했습니다. 다시 시도해 주세요.',
    en: 'Could not claim the reward. Please try again.',
    ja: '報酬を受け取れませんでした。もう一度お試しください。',
  },
} satisfies TextTable;
