/** Updates of the game. */
import type { Texts } from '../lookUp.ts';

export const updates = {
  upd_checking: { ko: '업데이트 확인 중...', en: 'Checking for updates...', ja: 'アップデートを確認中...' },
  upd_unavailable: {
    ko: '지금은 업데이트를 확인할 수 없습니다.',
    en: 'Updates are unavailable right now.',
    ja: '現在アップデートを確認できません。',
  },
  upd_error_check: {
    ko: '업데이트 확인에 실패했습니다.',
    en: 'Failed to check for updates.',
    ja: 'アップデートの確認に失敗しました。',
  },
  upd_error_download: {
    ko: '업데이트 다운로드에 실패했습니다.',
    en: 'Failed to download the update.',
    ja: 'アップデートのダウンロードに失敗しました。',
  },
  upd_error_install: {
    ko: '업데이트 적용에 실패했습니다.',
    en: 'Failed to apply the update.',
    ja: 'アップデートの適用に失敗しました。',
  },
} satisfies Texts;
