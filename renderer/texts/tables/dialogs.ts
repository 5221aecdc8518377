/** Dialogs and settings of the whole application. */
import type { Texts } from '../lookUp.ts';

export const dialogs = {
  app_hub_searching: { ko: '...', en: '...', ja: '...' },
  app_hub_not_found: { ko: '공항을 찾을 수 없습니다.', en: 'Airport not found.', ja: '空港が見つかりません。' },
  app_hub_type_err: {
    ko: '⚠ Small 또는 Medium 공항만 허브로 지정할 수 있습니다.',
    en: '⚠ Only Small or Medium airports can be set as hub.',
    ja: '⚠ SmallまたはMedium空港のみハブに指定できます。',
  },
  app_levelup_desc: {
    ko: '새로운 레벨에 도달했습니다.\n계속해서 하늘을 누비세요!',
    en: 'You reached a new level.\nKeep flying the skies!',
    ja: '新しいレベルに到達しました。\nこれからも空を駆け巡りましょう！',
  },
  app_lang_notice: {
    ko: '언어 변경 시 재시작이 필요합니다.',
    en: 'A restart is required to apply the language change.',
    ja: '言語変更を適用するには再起動が必要です。',
  },
} satisfies Texts;
