import { msfsAirportCode } from '../../rules/staff/airportCode.ts';
import { fill, t } from '../texts/texts.ts';
import type { useOfferPlan } from './useOfferPlan.ts';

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
    {plan?.fixes && <p className="success">{t('mds_sb_ok')}</p>}
    {plan && !plan.fixes && (
      <p className="error" role="alert">
        {fill(t('mds_sb_mismatch'), {
          dep: msfsAirportCode(plan.route.routeDeparture),
          arr: msfsAirportCode(plan.route.routeArrival),
        })}
      </p>
    )}
    {error ? (
      <p className="error" role="alert">
        {error}
      </p>
    ) : (
      !hasId && <p className="hint">{t('mds_sb_no_id_hint')}</p>
    )}
  </div>
);
