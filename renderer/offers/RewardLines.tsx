import { feesExceedPay, type RewardPreview } from '../../rules/missions/rewardPreview.ts';
import { formatNumber, percent } from '../texts/amounts.ts';
import { fill, type TextKey, t } from '../texts/texts.ts';
import { FactRow } from '../widgets/FactRow.tsx';

interface Line {
  readonly label: string;
  readonly amount: number | null;
  readonly sign: '$' | '+$' | '−$';
}

const linesOf = (preview: RewardPreview | null, copilotName: string): Line[] => {
  const bonus = (key: TextKey, amount: number, rate = 0): Line[] =>
    amount > 0 ? [{ label: fill(t(key), { pct: percent(rate), name: copilotName }).trim(), amount, sign: '+$' }] : [];
  const base: Line = { label: t('reward_base'), amount: preview?.base ?? null, sign: '$' };
  const fuel: Line = { label: t('reward_est_fuel'), amount: preview?.fuelCost ?? null, sign: '−$' };
  if (!preview) return [base, fuel];
  const { airportBonus, region, player, captain, copilot, dispatcher } = preview;
  return [
    base,
    ...bonus('reward_airport', airportBonus),
    ...bonus('reward_region', region.amount, region.rate),
    ...bonus('reward_user_pilot', player.amount, player.rate),
    ...bonus('reward_ai_captain', captain.amount, captain.rate),
    ...bonus('reward_ai_copilot', copilot.amount, copilot.rate),
    ...bonus('reward_dispatcher', dispatcher.amount, dispatcher.rate),
    fuel,
  ];
};

const written = (sign: Line['sign'], amount: number | null | undefined): string =>
  typeof amount === 'number' ? `${sign}${formatNumber(amount)}` : '—';

interface WeeklyFeeProps {
  readonly text: TextKey;
  readonly amount: number | undefined;
  /** Whether the weekly fees use up everything that the flight would earn. */
  readonly isLoss: boolean;
}

export const WeeklyFee = ({ text, amount, isLoss }: WeeklyFeeProps) => (
  <FactRow className={isLoss ? 'weekly loss' : 'weekly'} name={`${t(text)} (${t('mas_reward_weekly')})`}>
    {written('−$', amount)}
  </FactRow>
);

interface Props {
  /** Null while the airports aren't known. */
  readonly preview: RewardPreview | null;
  readonly copilotName: string;
}

/** Shows what the flight would earn. Fees that are paid weekly are listed, but not subtracted. */
export const RewardLines = ({ preview, copilotName }: Props) => {
  const isLoss = preview !== null && feesExceedPay(preview);
  return (
    <dl className="reward-lines">
      {linesOf(preview, copilotName).map(({ label, amount, sign }) => (
        <FactRow key={label} name={label} className={sign === '$' ? 'base' : sign === '−$' ? 'cost' : 'bonus'}>
          {written(sign, amount)}
        </FactRow>
      ))}
      <WeeklyFee text="reward_landing" amount={preview?.landingFee} isLoss={isLoss} />
      {preview && preview.lightingFee > 0 && (
        <WeeklyFee text="mas_reward_lighting" amount={preview.lightingFee} isLoss={isLoss} />
      )}
      <FactRow name={t('reward_net')} className={preview && preview.net < 0 ? 'net loss' : 'net'}>
        {written('$', preview?.net).replace('$-', '−$')}
      </FactRow>
    </dl>
  );
};
