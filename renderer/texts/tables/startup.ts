/** The texts of the start-up overlay and the sign-in. This table is loaded before everything else, so keep it small. */
import type { TextTable } from '../findText.ts';

export const startup = {
  startup_loading: { ko: '불러오는 중', en: 'Loading', ja: '読み込み中' },
  startup_resources: { ko: '게임 파일을 불러오는 중…', en: 'Loading game files…', ja: 'ゲームファイルを読み込んでいます…' },
  startup_airports: { ko: '공항 정보를 불러오는 중…', en: 'Loading airports…', ja: '空港情報を読み込んでいます…' },
  startup_screen: { ko: '시작 화면을 준비하는 중…', en: 'Preparing the start screen…', ja: '起動画面を準備しています…' },
  startup_ready: { ko: '이륙 준비 완료!', en: 'Ready for takeoff!', ja: '離陸準備完了！' },
  startup_failed: {
    ko: '시작 화면을 준비하지 못했습니다.',
    en: 'Unable to prepare the start screen.',
    ja: '起動画面を準備できませんでした。',
  },
  startup_progress: { ko: '시작 준비 {percent}%', en: 'Startup preparation {percent}%', ja: '起動準備 {percent}%' },
  auth_gate_checking: { ko: '로그인 상태를 확인하는 중…', en: 'Checking sign-in status…', ja: 'ログイン状態を確認しています…' },
  auth_gate_network_error: {
    ko: '서버에 연결할 수 없습니다. 인터넷 연결을 확인해주세요.',
    en: 'Could not reach the server. Please check your internet connection.',
    ja: 'サーバーに接続できません。インターネット接続を確認してください。',
  },
  auth_gate_retry: { ko: '다시 시도', en: 'Retry', ja: '再試行' },
  auth_gate_cancel: { ko: '취소', en: 'Cancel', ja: 'キャンセル' },
} satisfies TextTable;
