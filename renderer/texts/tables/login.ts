/** The texts about signing in, and about the terms. */
import type { TextTable } from '../findText.ts';

export const login = {
  // This title must not ask the player to sign in, because the settings also show it to a player who is signed in already.
  login_title: { ko: 'Google 계정', en: 'Google Account', ja: 'Googleアカウント' },
  login_desc: {
    ko: '로그인하면 회사와 비행 기록이 클라우드에 안전하게 보관됩니다.',
    en: 'Sign in to keep your company and your flights safe in the cloud.',
    ja: 'ログインすると、会社と飛行記録がクラウドに安全に保管されます。',
  },
  login_required_desc: {
    ko: '플레이하려면 Google 계정으로 로그인해야 합니다. 로그인 화면은 브라우저에서 열립니다.',
    en: 'You need to sign in with Google to play. The sign-in page opens in your browser.',
    ja: 'プレイするにはGoogleアカウントでのログインが必要です。ログイン画面はブラウザーで開きます。',
  },
  login_google_btn: { ko: 'Google로 로그인', en: 'Sign in with Google', ja: 'Googleでログイン' },
  login_signing_in: { ko: '로그인 중…', en: 'Signing in…', ja: 'ログイン中…' },
  login_error: {
    ko: '로그인에 실패했습니다. 다시 시도해주세요.',
    en: 'Sign-in failed. Please try again.',
    ja: 'ログインに失敗しました。もう一度お試しください。',
  },
  login_success_title: { ko: '로그인 완료', en: 'Signed In', ja: 'ログイン完了' },
  login_success_desc: {
    ko: '{email} 계정으로 로그인되었습니다.',
    en: 'You are signed in as {email}.',
    ja: '{email} でログインしました。',
  },
  login_logout_btn: { ko: '로그아웃', en: 'Sign Out', ja: 'ログアウト' },
  login_logout_confirm: { ko: '로그아웃하시겠습니까?', en: 'Sign out of your account?', ja: 'ログアウトしますか？' },
  login_sync_incomplete: {
    ko: '프로필이 아직 서버와 동기화되지 않았습니다.',
    en: 'Your profile has not been synced with the server yet.',
    ja: 'プロフィールがまだサーバーと同期されていません。',
  },
  login_retry_btn: { ko: '다시 시도', en: 'Retry', ja: '再試行' },
  legal_title: { ko: 'Terms & Privacy', en: 'Terms & Privacy', ja: 'Terms & Privacy' },
  legal_tab_eula: { ko: 'EULA', en: 'EULA', ja: 'EULA' },
  legal_tab_privacy: { ko: 'Privacy Policy', en: 'Privacy Policy', ja: 'Privacy Policy' },
  legal_agree_label: {
    ko: '사용권 계약(EULA)과 개인정보 처리방침(Privacy Policy)에 동의합니다.',
    en: 'I agree to the EULA and the Privacy Policy.',
    ja: '使用許諾契約（EULA）とプライバシーポリシーに同意します。',
  },
  legal_agree_continue: { ko: '동의하고 계속', en: 'Agree & Continue', ja: '同意して続ける' },
  legal_cancel: { ko: '취소', en: 'Cancel', ja: 'キャンセル' },
} satisfies TextTable;
