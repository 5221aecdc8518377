/** Words of buttons that many screens share. */
import type { Texts } from '../lookUp.ts';

export const buttons = {
  srv_action_locked: {
    ko: '서버 연결 후 이용할 수 있습니다',
    en: 'Available once connected to the server',
    ja: 'サーバー接続後にご利用いただけます',
  },
} satisfies Texts;
