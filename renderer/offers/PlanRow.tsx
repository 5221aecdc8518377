import { msfsAirportCode } from '../../rules/airports/airportCode.ts';
import { fill, t } from '../texts/texts.ts';
import type { OfferPlan, useOfferPlan } from './useOfferPlan.ts';

/** An answer that stands out of sight is none. Called once, when it is there. */
const bringIntoView = (answer: HTMLElement | null): void => answer?.scrollIntoView({ block: 'nearest' });

/** Warns of a plan that leads somewhere else. */
export const PlanMismatch = ({ plan }: { readonly plan: OfferPlan | null }) =>
  plan &&
  !plan.fixes && (
    <p ref={bringIntoView} className="plan-mismatch error" role="alert">
      {fill(t('mds_sb_mismatch'), {
        dep: msfsAirportCode(plan.route.routeDeparture),
        arr: msfsAirportCode(plan.route.routeArrival),
      })}
    </p>
  );

/** Opens the planning service, and takes the player's latest plan from there. */
export const PlanRow = ({ hasId, plan, isLoading, error, load, openPage }: ReturnType<typeof useOfferPlan>) => (
  <div className="plan-row">
    <button type="button" className="quiet" onClick={openPage}>
      {t('mds_sb_open')}
    </button>
    <button
      type="button"
      className="quiet"
      disabled={isLoading}
      title={hasId ? undefined : t('mds_sb_no_id_title')}
      onClick={load}
    >
      {t(isLoading ? 'mds_sb_loading' : 'mds_sb_load')}
    </button>
    {plan?.fixes && (
      <p ref={bringIntoView} className="success">
        {t('mds_sb_ok')}
      </p>
    )}
    {error ? (
      <p ref={bringIntoView} className="error" role="alert">
        {error}
      </p>
    ) : (
      !hasId && <p className="hint">{t('mds_sb_no_id_hint')}</p>
    )}
  </div>
);
