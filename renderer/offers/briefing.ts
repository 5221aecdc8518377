/** The dispatcher's words on an offer, in the player's language. */
import type { Language } from '../../rules/records/columnTypes.ts';
import type { MissionOffer } from '../../rules/records/mission.ts';
import { getLang } from '../texts/language.ts';
import { fill, t } from '../texts/texts.ts';
import { briefingLinesByMissionType, defaultBriefingLines, otherTypes } from './briefingLinesByMissionType.ts';
import { localizeMissionCargoLabel } from './cargoLabels.ts';

const koreanHours = ['한', '두', '세', '네', '다섯', '여섯', '일곱', '여덟', '아홉', '열'];

interface SpokenTime {
  readonly hours: number;
  readonly minutes: number;
}

const spoken: Readonly<Record<Language, (time: SpokenTime) => string>> = {
  ko: ({ hours, minutes }) => {
    const rest = minutes === 30 && hours ? '반' : minutes ? `${minutes}분` : '';
    return [hours ? `${koreanHours[hours - 1] ?? hours} 시간` : '', rest].filter(Boolean).join(' ');
  },
  en: ({ hours, minutes }) =>
    [hours ? `${hours} hour${hours === 1 ? '' : 's'}` : '', minutes ? `${minutes} minutes` : ''].filter(Boolean).join(' '),
  ja: ({ hours, minutes }) => {
    const rest = minutes === 30 && hours ? '半' : minutes ? `${minutes}分` : '';
    return `${hours ? `${hours}時間` : ''}${rest}`;
  },
};

const durationSentence: Readonly<Record<Language, string>> = {
  ko: ' 비행은 {time} 정도 걸리겠네요.',
  en: ' The flight should take about {time}.',
  ja: '飛行時間は{time}ほどになりそうです。',
};

/** Rounds to five minutes, and writes the time as people say it. */
export const conversationalDuration = (minutes: number, language: Language): string => {
  const rounded = Math.max(5, Math.round(minutes / 5) * 5);
  return spoken[language]({ hours: Math.floor(rounded / 60), minutes: rounded % 60 });
};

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
