import type { CSSProperties } from 'react';
import { feesExceedPay } from '../../rules/missions/rewardPreview.ts';
import { formatNumber } from '../texts/amounts.ts';
import { t } from '../texts/texts.ts';
import type { CompleteInfo } from './completedFlightResult.ts';
import { moneyRows, signedDollars } from './moneyRows.ts';
import { useCountUp } from './useCountUp.ts';

/** Sets the row's position in the animation: how many other rows appear before it. */
const turn = (index: number): CSSProperties => ({ '--turn': index }) as CSSProperties;

export const EarnedMiles = ({ amount }: { readonly amount: number }) => (
  <>
    <img className="mile" src="/images/icons/menu/milieage.png" alt={t('hud_contract_mile')} />+{formatNumber(amount)}
    {t('mas_special_unit')}
  </>
);

interface Props {
  readonly info: CompleteInfo & { readonly settlement: object };
}

/** Shows how the pay came about. The lines appear one after the other, while the sum counts up. */
export const FlightPayDetails = ({ info }: Props) => {
  const { flight, settlement, specialCurrencyGained } = info;
  const rows = moneyRows(flight, settlement);
  const { net_earned: net, landing_fee: landingFee, lighting_fee: lightingFee } = settlement;
  const counted = useCountUp(net);
  const isLoss = feesExceedPay({ net, landingFee, lightingFee });
  return (
    <section className={`pay-lines ${counted === null ? 'waits' : ''}`}>
      <dl>
        {rows.map(({ label, value, kind }, index) => (
          <div key={label} className={kind === 'weekly' && isLoss ? 'weekly loss' : kind} style={turn(index)}>
            <dt>
              {label}
              {kind === 'weekly' && <small>{t('mas_modal_weekly')}</small>}
            </dt>
            <dd>{value}</dd>
          </div>
        ))}
      </dl>
      <p className={net < 0 ? 'sum loss' : 'sum'} style={turn(rows.length)}>
        {t('mas_modal_final')} <output>{signedDollars(counted ?? 0)}</output>
      </p>
      <p className="miles-gained" style={turn(rows.length + 1)}>
        <EarnedMiles amount={specialCurrencyGained} />
      </p>
    </section>
  );
};
