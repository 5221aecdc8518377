/** The texts about answers from the game server that are missing or late. */
import type { TextTable } from '../findText.ts';

export const serverAnswers = {
  ans_missing: {
    ko: '서버가 아직 응답하지 않았습니다. 게임이 계속 확인하고 결과를 알려 드립니다.',
    en: 'The server has not responded yet. The game will keep trying and let you know the result.',
    ja: 'サーバーからまだ応答がありません。ゲームが確認を続け、結果をお知らせします。',
  },
  ans_not_now: {
    ko: '지금은 처리할 수 없습니다. 잠시 후 다시 시도해 주세요.',
    en: 'This cannot be done right now. Please try again shortly.',
    ja: '現在は処理できません。しばらくしてからもう一度お試しください。',
  },
  ans_disk_full: {
    ko: '디스크에 빈 공간이 없어 게임을 저장할 수 없습니다. 공간을 비우면 바로 이어서 플레이할 수 있습니다.',
    en: "The disk is full, so the game can't save. As soon as you have freed up some space, you can go on.",
    ja: 'ディスクに空き容量がないため、ゲームを保存できません。空き容量を増やせば、そのまま続けられます。',
  },
  ans_late_done: {
    ko: '서버가 응답했습니다. 요청이 처리되었습니다.',
    en: 'The server has responded: your request went through.',
    ja: 'サーバーから応答がありました。処理は完了しています。',
  },
  ans_late_refused: {
    ko: '서버가 요청을 거절했습니다. 비용은 차감되지 않았습니다. ({code})',
    en: 'The server declined your request. You were not charged. ({code})',
    ja: 'サーバーがリクエストを拒否しました。費用は発生していません。（{code}）',
  },
  ans_late_half: {
    ko: '서버가 응답했지만 나머지는 처리하지 못했습니다. {reason}',
    en: 'The server has responded, but the rest could not be completed. {reason}',
    ja: 'サーバーから応答がありましたが、残りの処理はできませんでした。{reason}',
  },
  ans_wish_name: { ko: '이름 변경', en: 'Name Change', ja: '名前の変更' },
  ans_wish_recruitment: { ko: '직원 채용', en: 'Recruitment', ja: 'スタッフ採用' },
  ans_wish_cards: { ko: '카드 변환', en: 'Card Conversion', ja: 'カード変換' },
} satisfies TextTable;
