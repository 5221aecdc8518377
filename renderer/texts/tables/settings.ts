/** The texts of the settings: their tabs, the feedback and the diagnostic file. */
import type { TextTable } from '../findText.ts';

export const settings = {
  settings_tab_feedback: { ko: '피드백', en: 'Feedback', ja: 'ご意見' },
  settings_tab_display: { ko: '화면', en: 'Display', ja: '画面' },
  settings_tab_audio: { ko: '소리', en: 'Audio', ja: 'サウンド' },
  settings_tab_language: { ko: '언어', en: 'Language', ja: '言語' },
  settings_tab_account: { ko: '계정', en: 'Account', ja: 'アカウント' },
  settings_tab_update: { ko: '업데이트', en: 'Update', ja: 'アップデート' },
  settings_tab_exit: { ko: '종료', en: 'Exit', ja: '終了' },
  feedback_type_label: { ko: '유형', en: 'Type', ja: '種類' },
  feedback_content_label: { ko: '내용', en: 'Message', ja: '内容' },
  feedback_type_bug: { ko: '버그 신고', en: 'Bug Report', ja: '不具合の報告' },
  feedback_type_suggestion: { ko: '제안', en: 'Suggestion', ja: 'ご要望' },
  feedback_type_other: { ko: '기타', en: 'Other', ja: 'その他' },
  feedback_type_aircraft_request: { ko: '신규 기종 요청', en: 'New Aircraft Request', ja: '新機種のリクエスト' },
  feedback_intake_closed: { ko: '접수 마감', en: 'Closed', ja: '受付終了' },
  feedback_aircraft_request_closed: {
    ko: '지금은 신규 기종 요청을 받지 않습니다.',
    en: 'New aircraft requests are closed for now.',
    ja: '現在、新機種のリクエストは受け付けていません。',
  },
  feedback_char_count: { ko: '{current}/{max}자', en: '{current}/{max}', ja: '{current}/{max}文字' },
  feedback_submit: { ko: '보내기', en: 'Send', ja: '送信' },
  feedback_login_required: {
    ko: '피드백을 보내려면 로그인해 주세요.',
    en: 'Please sign in to send feedback.',
    ja: '送信するにはログインしてください。',
  },
  feedback_empty: { ko: '내용을 입력해 주세요.', en: 'Please enter a message.', ja: '内容を入力してください。' },
  feedback_success: {
    ko: '피드백을 보냈습니다. 소중한 의견 감사합니다!',
    en: 'Feedback sent. Thank you for your help!',
    ja: '送信しました。ご意見ありがとうございます！',
  },
  feedback_error: {
    ko: '피드백 전송에 실패했습니다. 다시 시도해 주세요.',
    en: 'Could not send feedback. Please try again.',
    ja: 'フィードバックを送信できませんでした。もう一度お試しください。',
  },
  diagnostic_export: { ko: '진단 파일 저장', en: 'Save Diagnostic File', ja: '診断ファイルを保存' },
  diagnostic_export_success: {
    ko: '진단 파일을 저장했습니다.',
    en: 'Diagnostic file saved.',
    ja: '診断ファイルを保存しました。',
  },
  diagnostic_export_error: {
    ko: '진단 파일을 생성하지 못했습니다.',
    en: 'Could not create diagnostic file.',
    ja: '診断ファイルを作成できませんでした。',
  },
} satisfies TextTable;
