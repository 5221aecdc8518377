/*
 * Draws the employee on a stage whose light, stars and texts follow from the props alone; it keeps
 * no state and sends nothing. The mood is taken from isWaiting first and from the news afterwards,
 * and a successful promotion also brings a separate row with the stars reached. The header reads
 * the tier from the employee passed in, which is the old record until the reveal, so the stars
 * don't give the result away early.
 */
import { HIGHEST_PROMOTION_TIER } from '../../../rules/staff/promotion.ts';
import { badgeColor, GradeBadge } from '../../characters/GradeBadge.tsx';
import { charImgSrc, FALLBACK_CHARACTER_IMAGE } from '../../looks/staffLook.ts';
import { toTintStyle } from '../../looks/tintStyle.ts';
import type { StaffRecord } from '../../state/employeeRowConversion.ts';
import { STAFF_TEAM_LOCALE_KEY } from '../../state/eventLogStore.ts';
import { getEmpName } from '../../texts/staffAndItemNames.ts';
import { t } from '../../texts/texts.ts';
import { TierStarRow } from './TierStarRow.tsx';
import './promotionScene.css';
import type { PromotionOutcome } from './usePromotion.ts';

interface Props {
  readonly employee: StaffRecord;
  /** Whether the outcome is still to come. Until then, light gathers around the employee. */
  readonly isWaiting: boolean;
  readonly news: PromotionOutcome | null;
  /**
   * Null unless a promotion has succeeded. A skill exchange leaves it null as well, since it
   * brings no new star.
   */
  readonly reached: number | null;
}

/** Shows the employee on a stage, in a light that depends on the outcome of the promotion. */
export const PromotionScene = ({ employee, isWaiting, news, reached }: Props) => {
  const { role, enhancement_tier: tier } = employee;
  const isGood = news === 'promoted' || news === 'swapped';
  // Waiting wins over any news. A refused request or an unsuccessful exchange leaves the mood
  // empty, so only a failed promotion dims the stage.
  const mood = isWaiting ? 'waiting' : isGood ? 'bright' : news === 'failed' ? 'dim' : '';
  return (
    <section className={`promotion-stage ${mood}`} style={toTintStyle(badgeColor(employee))}>
      <div className="rays" aria-hidden />
      <img
        src={charImgSrc(employee) ?? FALLBACK_CHARACTER_IMAGE}
        alt=""
        onError={({ currentTarget }) => {
          // Covers a picture that has an address but can't be loaded; a missing address is already
          // handled in src.
          currentTarget.src = FALLBACK_CHARACTER_IMAGE;
        }}
      />
      {isGood && <div className="flash" aria-hidden />}
      {reached !== null && (
        <div className="reached" aria-hidden>
          <TierStarRow tier={reached} isNew />
        </div>
      )}
      <header>
        <h2>
          {getEmpName(employee)} <GradeBadge employee={employee} />
        </h2>
        <p>{t(STAFF_TEAM_LOCALE_KEY[role])}</p>
        <p className="tiers">
          <TierStarRow tier={tier} />
          {tier < HIGHEST_PROMOTION_TIER ? (
            <>
              <span aria-hidden>→</span>
              <TierStarRow tier={tier + 1} isNew={isGood} />
            </>
          ) : (
            <b>{t('enh_tier_max')}</b>
          )}
        </p>
      </header>
    </section>
  );
};
