import { expect, test } from 'vitest';
import { normalizeEngineLocaleEnvironment } from './browserLocale.ts';

test.each([
  ['en_US.UTF-8', 'ko-KR', 'ko-KR', 'ko-KR'],
  ['fr-FR', 'ko-KR', 'fr-FR', 'ko-KR'],
  ['', 'ja-jp', '', 'ja-JP'],
  ['C.UTF-8', 'no tag', 'en-US', 'en-US'],
  ['ko_KR.UTF-8', 'und', 'en-US', 'en-US'],
])(
  'with LANG "%s" and the system\'s language %s, the browser gets a valid language tag',
  (before, systemLocale, after, engineLocale) => {
    const environment = { LANG: before };
    expect(normalizeEngineLocaleEnvironment(environment, systemLocale)).toBe(engineLocale);
    expect(environment).toEqual({ LANG: after });
  },
);
