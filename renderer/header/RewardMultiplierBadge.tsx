import type { TemporaryRewardMultiplier } from '../../rules/records/server/accountCalls.ts';
import { MISSION_LABELS } from '../texts/missionNames.ts';
import { fill, type TextKey, t } from '../texts/texts.ts';
import type { RewardMultiplierAndEvents } from './temporaryRewardMultipliers.ts';

const summaries = { xp: 'hud_event_xp', cash: 'hud_event_cash' } as const;

const kindNames: Readonly<Record<TemporaryRewardMultiplier['kinds'][number], TextKey>> = {
  ordinary: 'hud_event_ordinary',
  global: 'hud_event_global',
  ai: 'hud_event_ai',
};

/** The names of the mission types. A map accepts any key, and the server might send a type that this version doesn't know. */
const labels: ReadonlyMap<string, TextKey> = new Map(Object.entries(MISSION_LABELS));

const nameMission = (type: string): string => {
  const key = labels.get(type);
  return key ? t(key) : type;
};

const describe = ({ kinds, missionTypes }: TemporaryRewardMultiplier): string => {
  const flights = kinds.map((kind) => t(kindNames[kind])).join(' / ');
  return missionTypes ? `${flights} (${missionTypes.map(nameMission).join(', ')})` : flights;
};

interface Props {
  readonly axis: keyof typeof summaries;
  readonly badge: RewardMultiplierAndEvents;
}

/** Shows a sign such as "×2" beside a value that a running event multiplies. */
export const RewardEventBadge = ({ axis, badge: { multiplier, events } }: Props) => {
  if (multiplier === 1 || events.length === 0) return null;
  const mult = `×${multiplier}`;
  const summary = fill(t(summaries[axis]), { mult });
  const details = events.map(describe).join('; ');
  return (
    <sup
      className={`event ${axis}`}
      role="img"
      aria-label={`${summary}. ${details}`}
      title={[summary, details, t('hud_event_commitment')].join('\n')}
    >
      {mult}
    </sup>
  );
};
