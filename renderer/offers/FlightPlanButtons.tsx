import { msfsAirportCode } from '../../rules/airports/airportCodesInSaveAndSimulator.ts';
import type { LoadedFlightPlan } from '../flight/loadedFlightPlan.ts';
import { fill, t } from '../texts/texts.ts';
import type { useOfferFlightPlan } from './useOfferFlightPlan.ts';

/** To be used as a `ref`: scrolls to a message when it appears, so that the player sees it. */
const bringIntoView = (answer: HTMLElement | null): void => answer?.scrollIntoView({ block: 'nearest' });

/** Warns that the loaded flight plan is for another route. */
export const FlightPlanMismatch = ({ plan }: { readonly plan: LoadedFlightPlan | null }) =>
  plan &&
  !plan.fixes && (
    <p ref={bringIntoView} className="plan-mismatch error" role="alert">
      {fill(t('mds_sb_mismatch'), {
        dep: msfsAirportCode(plan.route.routeDeparture),
        arr: msfsAirportCode(plan.route.routeArrival),
      })}
    </p>
  );

/** Shows the buttons that open the flight planning service, and that load the player's latest plan from there. */
export const FlightPlanButtons = ({ hasId, plan, isLoading, error, load, openPage }: ReturnType<typeof useOfferFlightPlan>) => (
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
