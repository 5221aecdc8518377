import { REPUTATION_COLORS, type ReputationGrade } from '../../rules/company/reputation.ts';
import { toTintStyle } from '../looks/tintStyle.ts';
import { fill, t } from '../texts/texts.ts';
import { Dialog } from '../widgets/Dialog.tsx';
import { dismissReputationRiseNotice, useReputationRises } from './reputationRises.ts';

const Grade = ({ grade }: { readonly grade: ReputationGrade }) => (
  <b className="grade" style={toTintStyle(REPUTATION_COLORS[grade])}>
    {grade}
  </b>
);

/** Shows that the company's reputation has reached a better grade. While `blocked` is true, another dialog comes first. */
export const CompanyReputationNotice = ({ blocked = false }: { readonly blocked?: boolean }) => {
  const [rise] = useReputationRises(({ rises }) => rises);
  if (!rise || blocked) return null;
  const { from, to } = rise;
  return (
    <Dialog key={`${from}${to}`} label={t('reputation_up_title')} className="notice">
      <span className="emblem" aria-hidden>
        ★
      </span>
      <small>{t('reputation_up_kicker')}</small>
      <h2>{t('reputation_up_title')}</h2>
      <p className="grades" role="img" aria-label={fill(t('reputation_up_change'), { from, to })}>
        <Grade grade={from} /> → <Grade grade={to} />
      </p>
      <p>{fill(t('reputation_up_message'), { grade: to })}</p>
      <footer>
        <button type="button" className="primary" onClick={dismissReputationRiseNotice}>
          {t('hgr_maint_complete_confirm')}
        </button>
      </footer>
    </Dialog>
  );
};
