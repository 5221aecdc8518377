/** Writes the player a mail when the server refuses a flight or a check ride that was finished earlier. */
import type { Database } from 'better-sqlite3';
import { insertEmail } from '../save/mailbox/insertEmail.ts';
import { createMailTranslator, joinParagraphs, type MailTexts, readMailLanguage } from '../save/mailbox/mailTexts.ts';
import type { OperationType } from './pendingQueue.ts';

type RejectionTexts = MailTexts<'sender' | 'subject' | 'reason' | 'outlook'>;

const rejectionTexts: Partial<Record<OperationType, RejectionTexts>> = {
  PLAYER_FLIGHT_SETTLEMENT: {
    sender: { en: 'Flight Settlement', ko: '운항 정산', ja: 'フライト精算' },
    subject: { en: 'Flight Settlement Failed', ko: '비행 정산 실패', ja: 'フライト精算失敗' },
    reason: {
      en: 'Settlement for a previously completed flight was rejected by the server (reason: {code}).',
      ko: '이전에 완료한 비행의 정산이 서버에서 거절되었습니다(사유: {code}).',
      ja: '以前完了したフライトの精算がサーバーで拒否されました（理由: {code}）。',
    },
    outlook: {
      en: 'This flight will not be retried again.',
      ko: '이 비행 건은 더 이상 재시도되지 않습니다.',
      ja: 'この便は今後再試行されません。',
    },
  },
  RATING_CHECKRIDE_GRANT: {
    sender: { en: 'Aviation Authority', ko: '항공청', ja: '航空局' },
    subject: {
      en: 'Failed to Apply Check Ride Result',
      ko: '레이팅 시험 결과 반영 실패',
      ja: 'レーティング試験結果の反映失敗',
    },
    reason: {
      en: 'Your pass result for a previously completed check ride was rejected by the server (reason: {code}).',
      ko: '이전에 완료한 레이팅 시험의 합격 처리가 서버에서 거절되었습니다(사유: {code}).',
      ja: '以前完了したレーティング試験の合格処理がサーバーで拒否されました（理由: {code}）。',
    },
    outlook: {
      en: 'This will not be retried again. Your fee is preserved and you can attempt the check ride again if needed.',
      ko: '이 건은 더 이상 재시도되지 않습니다. 응시료는 유지되며, 필요시 다시 응시할 수 있습니다.',
      ja: 'この件は今後再試行されません。受験料は保持され、必要に応じて再受験できます。',
    },
  },
};

/** Returns false for operations whose refusal needs no mail. */
export const writeRejectionMail = (db: Database, type: OperationType, code: string): boolean => {
  const texts = rejectionTexts[type];
  if (!texts) return false;
  const say = createMailTranslator(texts, readMailLanguage(db), { code });
  insertEmail(db, {
    type: 'SYSTEM',
    from_name: say('sender'),
    subject: say('subject'),
    body: joinParagraphs(say('reason'), say('outlook')),
  });
  return true;
};
