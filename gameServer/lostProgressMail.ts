/** Tells players by mail that the server's file was damaged, and that their companies go on from an older copy. */
import type { ServerStateAndServices } from './endpointDefinition.ts';
import { sendMailToAll } from './rewardMails.ts';

const translations = {
  ko: {
    subject: '최근 기록 일부가 사라졌을 수 있습니다',
    body: '게임 서버의 파일을 읽을 수 없었습니다. 회사는 마지막 사본의 상태로 이어집니다.',
  },
  en: {
    subject: 'Some recent progress may be lost',
    body: "The game server's file could not be read. Your company continues from its latest backup.",
  },
  ja: {
    subject: '直近の記録が失われた可能性があります',
    body: 'ゲームサーバーのファイルを読み込めませんでした。会社は、最後のコピーの状態から続きます。',
  },
};

export const sendLostProgressMail = (context: ServerStateAndServices): void =>
  sendMailToAll(context, { ...translations.en, category: 'NOTICE', special_amount: 0, translations });
