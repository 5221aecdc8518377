/** Signing in, and the terms. */
import type { Texts } from '../lookUp.ts';

export const login = {
  login_error: {
    ko: '로그인에 실패했습니다. 다시 시도해주세요.',
    en: 'Sign-in failed. Please try again.',
    ja: 'ログインに失敗しました。もう一度お試しください。',
  },
  login_success_desc: {
    ko: '{email} 계정으로 로그인되었습니다.',
    en: 'You are signed in as {email}.',
    ja: '{email} でログインしました。',
  },
  legal_title: { ko: 'Terms & Privacy', en: 'Terms & Privacy', ja: 'Terms & Privacy' },
  legal_tab_eula: { ko: 'EULA', en: 'EULA', ja: 'EULA' },
  legal_tab_privacy: { ko: 'Privacy Policy', en: 'Privacy Policy', ja: 'Privacy Policy' },
} satisfies Texts;
