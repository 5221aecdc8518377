import type { Language } from '../../rules/records/columnTypes.ts';

/** The names of the ratings that a check ride is flown for, by their index. Everybody begins with rating 0. */
export const RATING_NAMES: Readonly<Record<number, Readonly<Record<Language, string>>>> = {
  1: { ko: '다발 엔진', en: 'Multi-Engine', ja: '多発機' },
  2: { ko: '제트 항공기', en: 'Jet Aircraft', ja: 'ジェット機' },
  3: { ko: '에어라이너', en: 'Airliner', ja: 'エアライナー' },
  4: { ko: '대형기', en: 'Heavy', ja: '大型機' },
};
