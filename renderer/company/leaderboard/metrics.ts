/** Lists the values by which players are ranked, and formats them. */
import type { LeaderboardCategory } from '../../../bridge/leaderboard.ts';
import { dollars, formatNumber } from '../../texts/amounts.ts';
import { formatHhMm } from '../../texts/durations.ts';
import { getLang } from '../../texts/language.ts';
import { type TextKey, t } from '../../texts/texts.ts';

interface MetricLook {
  readonly tab: TextKey;
  readonly category: LeaderboardCategory;
  readonly format: (value: number) => string;
}

/** The rankings, in the order of their tabs. */
export const METRICS = {
  assets: { tab: 'lb_tab_assets', category: 'total_assets', format: dollars },
  distance: { tab: 'lb_tab_distance', category: 'total_distance', format: (value) => `${formatNumber(value)} nm` },
  time: { tab: 'lb_tab_time', category: 'total_flight_time', format: formatHhMm },
  missions: {
    tab: 'lb_tab_missions',
    category: 'total_missions_completed',
    format: (value) => `${formatNumber(value)}${t('lb_unit_missions')}`,
  },
} as const satisfies Readonly<Record<string, MetricLook>>;

export type Metric = keyof typeof METRICS;

export const formatValue = (metric: Metric, value: number): string => METRICS[metric].format(value);

export const formatRank = (rank: number): string => (getLang() === 'en' ? `#${rank}` : `${rank}${t('lb_rank_suffix')}`);
