/** Changing the name of the player or the airline. */
import type { Texts } from '../lookUp.ts';

export const renaming = {
  rename_pilot_limit: { ko: '2~25자', en: '2–25 characters', ja: '2～25文字' },
  rename_limit: { ko: '최대 25자', en: 'Up to 25 characters', ja: '25文字以内' },
  rename_charge_notice: {
    ko: '확인하면 보유 현금에서 {cost}이 차감됩니다.',
    en: 'Confirming deducts {cost} from your cash.',
    ja: '確認すると所持金から{cost}が差し引かれます。',
  },
  rename_checking: { ko: '이전 변경 요청을 확인하는 중…', en: 'Checking previous changes…', ja: '前回の変更リクエストを確認中…' },
  rename_saving: { ko: '처리 중…', en: 'Processing…', ja: '処理中…' },
  rename_failed: {
    ko: '변경하지 못했습니다. 잠시 후 다시 시도해 주세요.',
    en: 'Could not change the name. Please try again shortly.',
    ja: '名前を変更できませんでした。しばらくしてからもう一度お試しください。',
  },
  rename_insufficient: { ko: '보유 현금이 부족합니다.', en: 'You do not have enough cash.', ja: '所持金が不足しています。' },
  rename_pending_note: {
    ko: '창을 닫아도 이미 보낸 요청은 취소되지 않습니다.',
    en: 'Closing this window does not cancel a request already sent.',
    ja: 'この画面を閉じても、送信済みのリクエストはキャンセルされません。',
  },
} satisfies Texts;
