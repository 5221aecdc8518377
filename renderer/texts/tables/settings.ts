/** Tabs of the settings, feedback and the diagnostic file. */
import type { Texts } from '../lookUp.ts';

export const settings = {
  feedback_char_count: { ko: '{current}/{max}자', en: '{current}/{max}', ja: '{current}/{max}文字' },
  feedback_error: {
    ko: '피드백 전송에 실패했습니다. 다시 시도해 주세요.',
    en: 'Could not send feedback. Please try again.',
    ja: 'フィードバックを送信できませんでした。もう一度お試しください。',
  },
  diagnostic_export_error: {
    ko: '진단 파일을 생성하지 못했습니다.',
    en: 'Could not create diagnostic file.',
    ja: '診断ファイルを作成できませんでした。',
  },
} satisfies Texts;
