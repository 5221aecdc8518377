import { LAST_TIER } from '../../../rules/staff/promotion.ts';

/** Four stars, one for each promotion. Those that are there pop up one after the other when `isNew`. */
export const TierStarRow = ({ tier, isNew = false }: { readonly tier: number; readonly isNew?: boolean }) => (
  <span className={`tier-stars ${isNew ? 'new' : ''}`} role="img" aria-label={`${tier} / ${LAST_TIER}`}>
    {Array.from({ length: LAST_TIER }, (_, star) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: a star is its place
      <i key={star} className={star < tier ? 'lit' : ''} style={{ animationDelay: `${star * 110}ms` }}>
        ★
      </i>
    ))}
  </span>
);
