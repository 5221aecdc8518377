import { HIGHEST_PROMOTION_TIER } from '../../../rules/staff/promotion.ts';

/** Shows four stars, one for each possible promotion. With `isNew`, the lit ones pop up one after the other. */
export const TierStarRow = ({ tier, isNew = false }: { readonly tier: number; readonly isNew?: boolean }) => (
  <span className={`tier-stars ${isNew ? 'new' : ''}`} role="img" aria-label={`${tier} / ${HIGHEST_PROMOTION_TIER}`}>
    {Array.from({ length: HIGHEST_PROMOTION_TIER }, (_, star) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: a star has no id except its position
      <i key={star} className={star < tier ? 'lit' : ''} style={{ animationDelay: `${star * 110}ms` }}>
        ★
      </i>
    ))}
  </span>
);
