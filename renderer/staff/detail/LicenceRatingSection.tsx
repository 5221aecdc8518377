import { PILOT_RATING_ORDER, RATING_UNLOCK_LEVEL } from '../../../rules/staff/licenceRatings.ts';
import type { StaffRecord } from '../../state/employeeRowConversion.ts';
import { t } from '../../texts/texts.ts';
import './growth.css';

/** Shows the ratings that a pilot has, and the levels at which the next ones follow. */
export const RatingSection = ({ employee: { role, current_rating } }: { readonly employee: StaffRecord }) => {
  if (role !== 'PILOT') return null;
  const reached = (PILOT_RATING_ORDER as readonly string[]).indexOf(current_rating ?? PILOT_RATING_ORDER[0] ?? '');
  return (
    <section>
      <h3>{t('stf_rating_unlock')}</h3>
      <ol className="rating-steps">
        {PILOT_RATING_ORDER.map((rating, step) => (
          <li
            key={rating}
            className={step <= reached ? 'reached' : step === reached + 1 ? 'next' : ''}
            aria-current={step === reached ? 'step' : undefined}
          >
            <b>{rating}</b>
            {step > reached && <small>Lv.{RATING_UNLOCK_LEVEL[rating]}</small>}
          </li>
        ))}
      </ol>
    </section>
  );
};
