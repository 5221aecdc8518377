/** The dispatcher's words on an offer, in the player's language. */
import type { Language } from '../../rules/records/columnTypes.ts';
import type { MissionOffer } from '../../rules/records/mission.ts';
import { splitMinutes } from '../texts/durations.ts';
import { getLang } from '../texts/language.ts';
import { fill, t } from '../texts/texts.ts';
import { briefingLinesByMissionType, defaultBriefingLines, otherTypes } from './briefingLinesByMissionType.ts';
import { localizeMissionCargoLabel } from './cargoLabels.ts';

const koreanHours = ['한', '두', '세', '네', '다섯', '여섯', '일곱', '여덟', '아홉', '열'];

const spoken: Readonly<Record<Language, (time: ReturnType<typeof splitMinutes>) => string>> = {
  ko: ({ h, m }) => {
    const rest = m === 30 && h ? '반' : m ? `${m}분` : '';
    return [h ? `${koreanHours[h - 1] ?? h} 시간` : '', rest].filter(Boolean).join(' ');
  },
  en: ({ h, m }) => [h ? `${h} hour${h === 1 ? '' : 's'}` : '', m ? `${m} minutes` : ''].filter(Boolean).join(' '),
  ja: ({ h, m }) => {
    const rest = m === 30 && h ? '半' : m ? `${m}分` : '';
    return `${h ? `${h}時間` : ''}${rest}`;
  },
};

const durationSentence: Readonly<Record<Language, string>> = {
  ko: ' 비행은 {time} 정도 걸리겠네요.',
  en: ' The flight should take about {time}.',
  ja: '飛行時間は{time}ほどになりそうです。',
};

/** Rounds to five minutes, and writes the time as people say it. */
export const conversationalDuration = (minutes: number, language: Language): string =>
  spoken[language](splitMinutes(Math.max(5, Math.round(minutes / 5) * 5)));

export interface BriefingContext {
  /** The name of the town, or of the airport when no town is known. */
  readonly destination: string;
  readonly minutes: number;
}

type Briefed = Pick<MissionOffer, 'missionType' | 'cargoLabel'>;

export const missionBriefingLines = (offer: Briefed, { destination, minutes }: BriefingContext): string[] => {
  const language = getLang();
  const { missionType, cargoLabel } = offer;
  const lines = (briefingLinesByMissionType[missionType] ?? defaultBriefingLines).map((line) =>
    fill(line[language], {
      dest: destination,
      cargo: localizeMissionCargoLabel(cargoLabel) ?? t('mas_cargo_label'),
      type: otherTypes[missionType]?.[language] ?? missionType,
    }),
  );
  // The second and the fourth line can also be followed by a sentence about the flight's duration. So the dispatcher has six
  // texts to choose from.
  const duration = fill(durationSentence[language], { time: conversationalDuration(minutes, language) });
  return [...lines, ...[lines[1], lines[3]].map((line) => `${line}${duration}`)];
};
