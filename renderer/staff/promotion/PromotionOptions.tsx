/*
 * Compares each skill at the present tier with the next one, and offers two buttons that pay for
 * the step differently. Both buttons come from one function and read the same quote: the money
 * cost is shared, while the number of cards or manuals and the stock it is compared with depend on
 * the way. A click only passes the way and the quote to onPromote, whose owner sends the request.
 * Without a quote, both buttons are disabled and placeholders take the place of the numbers.
 */
import type { EnhancementQuote } from '../../../rules/records/server/staffCalls.ts';
import { calculateSkillValue, formatSkillPreviewValue } from '../../looks/skillTexts.ts';
import type { StaffRecord } from '../../state/employeeRowConversion.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { formatNumber } from '../../texts/amounts.ts';
import { getSkillName } from '../../texts/staffAndItemNames.ts';
import { fill, t } from '../../texts/texts.ts';
import { ServerButton } from '../../widgets/ServerButton.tsx';

interface Props {
  readonly employee: StaffRecord;
  /**
   * Null while the price is loading, and also when no valid one has come.
   */
  readonly quote: EnhancementQuote | null;
  /** The text shown instead of a price that isn't known. */
  readonly noQuote: string;
  readonly isBusy: boolean;
  /**
   * Receives the same quote that the button displayed, so that the request can name the price the
   * player agreed to.
   */
  readonly onPromote: (by: 'card' | 'manual', quote: EnhancementQuote) => void;
}

/** Shows how the promotion would change each skill. */
const Preview = ({ employee }: Pick<Props, 'employee'>) => {
  const { role, enhancement_tier: tier, skills } = employee;
  return (
    <section>
      <h3>{t('enh_skill_preview_label')}</h3>
      <ul className="skill-changes">
        {skills.map((skill) => {
          // The next tier exists here because the dialog shows these options only below
          // HIGHEST_PROMOTION_TIER. An employee at tier 1 has the values for tiers 1 and 2
          // compared.
          const [now, then] = [calculateSkillValue(employee, skill, tier), calculateSkillValue(employee, skill, tier + 1)];
          return (
            <li key={skill.slot}>
              <span>{getSkillName(skill)}</span>
              <b>{formatSkillPreviewValue(role, skill.skill_id, now)}</b>
              <i aria-hidden>→</i>
              <b className={then > now ? 'rising' : ''}>{formatSkillPreviewValue(role, skill.skill_id, then)}</b>
            </li>
          );
        })}
      </ul>
    </section>
  );
};

/** Shows the two ways to promote an employee: with cards, which always succeeds, or with manuals, which can fail. */
export const PromotionOptions = ({ employee, quote, noQuote, isBusy, onPromote }: Props) => {
  const { trainingManual, balance } = usePlayerStore();
  const cost = quote?.money_cost;
  // A balance equal to the cost is enough: 900 in cash against a cost of 900 gives false. Without
  // a quote this is false too, and the missing quote disables the buttons instead.
  const isPoor = cost !== undefined && balance < cost;

  const button = (by: 'card' | 'manual') => {
    const isCard = by === 'card';
    // The cards are counted for this one employee, whereas the manuals are a stock of the player.
    const owned = isCard ? employee.dup_cards : trainingManual;
    // Null means that the need is unknown, while 0 is a real need. That is why the next lines
    // compare with null and use ?? instead of testing for a falsy value.
    const need = quote && (isCard ? quote.card_cost : quote.manual_cost);
    const isShort = need !== null && owned < need;
    const shownNeed = need ?? '—';
    return (
      <ServerButton
        className={`promotion-way ${by}`}
        wish={isCard ? 'POST /v1/employees/enhance' : 'POST /v1/employees/promote-manual'}
        whom={employee.server_instance_id}
        disabled={!quote || isShort || isPoor || isBusy}
        onClick={() => quote && onPromote(by, quote)}
      >
        <strong>{t(isCard ? 'enh_promote_card' : 'enh_promote_manual')}</strong>
        {isCard ? (
          <em>{t('enh_guaranteed_badge')}</em>
        ) : (
          <em>
            {quote ? <b>{Math.round(quote.success_chance * 100)}%</b> : noQuote} {t('enh_chance_label')}
          </em>
        )}
        <span>{fill(t(isCard ? 'enh_card_cost' : 'enh_manual_cost'), { n: shownNeed })}</span>
        <small className={isShort ? 'error' : ''}>
          {fill(t(isCard ? 'enh_owned_card' : 'enh_owned_manual'), {
            owned: formatNumber(owned),
            need: shownNeed,
          })}
        </small>
      </ServerButton>
    );
  };

  return (
    <>
      <Preview employee={employee} />
      <div className="promotion-ways">
        {button('card')}
        {button('manual')}
      </div>
      <p className={`promotion-cost ${isPoor ? 'error' : ''}`}>
        {cost === undefined ? noQuote : fill(t('enh_upgrade_money_cost'), { cost: formatNumber(cost) })}
      </p>
    </>
  );
};
