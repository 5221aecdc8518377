/** Tells players by mail that the server's file was damaged, and that their companies go on from an older copy. */
import type { ServerStateAndServices } from './endpointDefinition.ts';
import { sendMailToAll } from './rewardMails.ts';

const translations = {
  ko: {
    subject: '최근 기록 일부가 사라졌을 수 있습니다',
    body: '게임 서버의 파일을 사용할 수 없었습니다. 회사는 가장 최근 백업에서 이어집니다.',
  },
  en: {
    subject: 'Some recent progress may be lost',
    body: "The game server's file could not be used. Your company continues from its latest backup.",
  },
  ja: {
    subject: '直近の記録が失われた可能性があります',
    body: 'ゲームサーバーのファイルを使用できませんでした。会社は直近のバックアップから再開します。',
  },
};

export const sendLostProgressMail = (context: ServerStateAndServices): void =>
  sendMailToAll(context, { ...translations.en, category: 'NOTICE', special_amount: 0, translations });
