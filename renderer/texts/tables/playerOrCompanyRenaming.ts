/** The texts about changing the name of the player or the airline. */
import type { TextTable } from '../findText.ts';

export const playerOrCompanyRenaming = {
  rename_pilot_title: { ko: '기장 이름 변경', en: 'Change your name', ja: '機長名の変更' },
  rename_company_title: { ko: '항공사 이름 변경', en: 'Change airline name', ja: '航空会社名の変更' },
  rename_current_pilot: { ko: '현재 이름', en: 'Current name', ja: '現在の名前' },
  rename_current_company: { ko: '현재 항공사 이름', en: 'Current airline name', ja: '現在の航空会社名' },
  rename_new_pilot: { ko: '새 이름', en: 'New name', ja: '新しい名前' },
  rename_new_company: { ko: '새 항공사 이름', en: 'New airline name', ja: '新しい航空会社名' },
  rename_pilot_placeholder: { ko: '새 이름을 입력하세요', en: 'Enter a new name', ja: '新しい名前を入力' },
  rename_company_placeholder: { ko: '새 항공사 이름을 입력하세요', en: 'Enter a new airline name', ja: '新しい航空会社名を入力' },
  rename_pilot_limit: { ko: '2~25자', en: '2–25 characters', ja: '2～25文字' },
  rename_limit: { ko: '최대 25자', en: 'Up to 25 characters', ja: '25文字以内' },
  rename_balance: { ko: '보유 현금', en: 'Available cash', ja: '所持金' },
  rename_cost: { ko: '변경 비용', en: 'Change fee', ja: '変更費用' },
  rename_after: { ko: '변경 후 보유 현금', en: 'Cash after change', ja: '変更後の所持金' },
  rename_charge_notice: {
    ko: '확인하면 보유 현금에서 {cost}이 차감됩니다.',
    en: 'Confirming deducts {cost} from your cash.',
    ja: '確認すると所持金から{cost}が差し引かれます。',
  },
  rename_cancel_note: {
    ko: '취소하면 입력한 내용만 사라지고 비용은 들지 않습니다.',
    en: 'Cancelling discards your input without charging a fee.',
    ja: 'キャンセルすると入力内容は破棄されます。費用はかかりません。',
  },
  rename_confirm: { ko: '확인', en: 'Confirm', ja: '確認' },
  rename_retry: { ko: '결과 확인', en: 'Check result', ja: '結果を確認' },
  rename_checking: { ko: '이전 변경 요청을 확인하는 중…', en: 'Checking previous changes…', ja: '前回の変更リクエストを確認中…' },
  rename_saving: { ko: '처리 중…', en: 'Processing…', ja: '処理中…' },
  rename_failed: {
    ko: '변경하지 못했습니다. 잠시 후 다시 시도해 주세요.',
    en: 'Could not change the name. Please try again shortly.',
    ja: '名前を変更できませんでした。しばらくしてからもう一度お試しください。',
  },
  rename_insufficient: { ko: '보유 현금이 부족합니다.', en: 'You do not have enough cash.', ja: '所持金が不足しています。' },
  rename_retry_notice: {
    ko: '이전 변경 요청의 결과를 확인하고 있습니다. 같은 요청에 비용이 두 번 차감되지는 않습니다.',
    en: 'Checking the previous change. The same request will not be charged twice.',
    ja: '前回の変更結果を確認しています。同じリクエストで二重に差し引かれることはありません。',
  },
  rename_pending_note: {
    ko: '창을 닫아도 이미 보낸 요청은 취소되지 않습니다.',
    en: 'Closing this window does not cancel a request already sent.',
    ja: 'この画面を閉じても、送信済みのリクエストはキャンセルされません。',
  },
} satisfies TextTable;
