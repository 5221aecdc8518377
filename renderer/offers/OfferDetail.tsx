import { useEffect, useMemo, useState } from 'react';
import { radiusForAirportType } from '../../rules/flight/rulesByMissionPhase.ts';
import { previewMissionReward } from '../../rules/missions/rewardPreview.ts';
import type { MissionOffer } from '../../rules/records/mission.ts';
import {
  buildChosenCoupons,
  buildCouponEffects,
  type ChosenCoupons,
  type MissionCoupon,
} from '../../rules/records/missionCoupons.ts';
import { AirportFacilityButton } from '../airport/AirportDetailsButton.tsx';
import { AirportReportButton } from '../airport/AirportFaultReportButton.tsx';
import { plannedRunway } from '../flight/loadedFlightPlan.ts';
import { findCoupon, useOwnedCoupons } from '../market/items/useOwnedCoupons.ts';
import { setDispatcherPortraitCovered, showMissionList } from '../state/missionTab.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { useStaffStore } from '../state/staffStore.ts';
import { formatNumber } from '../texts/amounts.ts';
import { getLang } from '../texts/language.ts';
import { RATING_NAMES } from '../texts/licenceRatingNames.ts';
import { getEmpName } from '../texts/staffAndItemNames.ts';
import { fill, t } from '../texts/texts.ts';
import { getUtcNow } from '../time/utcTime.ts';
import { AcceptBar } from './AcceptBar.tsx';
import type { OfferToAccept } from './acceptOffer.ts';
import { CouponChoice } from './CouponChoice.tsx';
import { useCompanyDispatcher } from './companyDispatcher.ts';
import { OfferAirport } from './OfferAirport.tsx';
import { OfferFacts } from './OfferFacts.tsx';
import './offerDetail.css';
import { useAircraftTypes, useAirport } from '../state/referenceData.ts';
import { type CompanyAndSimulatorAircraft, describeOffer, type RouteAirports } from './computeOfferDetails.ts';
import { FlightPlanButtons, FlightPlanMismatch } from './FlightPlanButtons.tsx';
import { RewardLines } from './RewardLines.tsx';
import { RouteMap } from './RouteMap.tsx';
import { useOfferFlightPlan } from './useOfferFlightPlan.ts';
import { useSelectedOffer } from './useSelectedOffer.ts';
import { useSimulatorAircraftFit, useSimulatorAircraftType } from './useSimulatorAircraftFit.ts';

/** Returns the offer's two airports, or null until both are loaded. */
const useRoute = ({ departure, arrival }: MissionOffer): RouteAirports | null => {
  const [dep, arr] = [useAirport(departure), useAirport(arrival)];
  return useMemo(() => (dep && arr ? { dep, arr } : null), [dep, arr]);
};

const useCompany = (): Omit<CompanyAndSimulatorAircraft, 'loadedType'> => {
  const player = usePlayerStore();
  const employees = useStaffStore((staff) => staff.employees);
  const catalogue = useAircraftTypes();
  const { best, isEffective } = useCompanyDispatcher();
  return { player, employees, catalogue, dispatcher: isEffective ? best : null };
};

const Exam = ({ offer }: { readonly offer: MissionOffer }) => (
  <div className="exam">
    <h3>{t('mas_checkride_brief_label')}</h3>
    <p>{RATING_NAMES[offer.checkRideRatingIndex ?? 0]?.[getLang()] ?? offer.aircraftCategory}</p>
  </div>
);

const Notices = ({ dep, arr }: RouteAirports) => (
  <div className="hint">
    <p>{fill(t('mds_notice_start'), { radius: radiusForAirportType(dep.type) })}</p>
    <p>{fill(t('mds_notice_end'), { radius: radiusForAirportType(arr.type) })}</p>
  </div>
);

/** Shows where the flight goes, what it needs and pays, and the button that accepts it. */
const OfferDetail = ({ offer }: { readonly offer: MissionOffer }) => {
  const route = useRoute(offer);
  const coupons = useOwnedCoupons('[offers] no coupons:');
  const planning = useOfferFlightPlan(offer);
  const plan = planning.plan?.fixes ? planning.plan.route : null;
  const [chosen, setChosen] = useState<ChosenCoupons>(() => buildChosenCoupons(() => null));
  const spent = (coupon: MissionCoupon) => findCoupon(coupons, chosen[`${coupon}ItemId`]);
  const mission = { ...offer, ...buildCouponEffects((coupon) => spent(coupon)?.effect) };
  const company = useCompany();
  const recognised = useSimulatorAircraftType();
  const planned = route && describeOffer(mission, route, { ...company, loadedType: null });
  const loaded = useSimulatorAircraftFit(offer, planned);
  const isUsable = loaded.isFit && recognised?.cruise_speed_kts && recognised.fuel_burn_lph !== null;
  const details = route && isUsable ? describeOffer(mission, route, { ...company, loadedType: recognised }) : planned;
  const preview = details && !offer.isCheckRide ? previewMissionReward(details.preview, { now: getUtcNow() }) : null;

  const { distNm, assigned: type } = details ?? {};
  const flight = route && details && type ? { route, distNm: details.distNm, type, preview: details.preview } : null;
  const wish = { offer: mission, coupons: buildChosenCoupons((coupon) => spent(coupon)?.itemId ?? null), flight };
  const acceptance: OfferToAccept | null = offer.isCheckRide || flight ? wish : null;
  const copilot = details?.crew.copilot;
  return (
    <section className="offer-detail">
      <div className="briefing">
        {/* biome-ignore lint/a11y/noAutofocus: the card that had the focus is hidden now */}
        <button type="button" className="quiet" autoFocus onClick={() => showMissionList()}>
          ← {t('mds_back')}
        </button>
        {route ? <RouteMap {...route} fixes={planning.plan?.fixes ?? null} hasTraffic /> : <div className="route-map" />}
        <FlightPlanMismatch plan={planning.plan} />
        <div className="ends">
          <OfferAirport icao={offer.departure} airport={route?.dep ?? null} planned={plannedRunway(plan, 'dep')} />
          <p>
            ✈<b>{distNm ? `${formatNumber(distNm)} NM` : ''}</b>
          </p>
          <OfferAirport icao={offer.arrival} airport={route?.arr ?? null} planned={plannedRunway(plan, 'arr')}>
            <AirportFacilityButton icao={offer.arrival} onToggle={setDispatcherPortraitCovered} />
          </OfferAirport>
        </div>
        <div className="columns">
          <div>
            {route && details && (
              <>
                <OfferFacts offer={offer} route={route} details={details} loaded={loaded} />
                <FlightPlanButtons {...planning} />
                <Notices {...route} />
              </>
            )}
          </div>
          <div>
            {offer.isCheckRide ? (
              <>
                <Exam offer={offer} />
                <p className="hint">{t('crm_note')}</p>
              </>
            ) : (
              <>
                <RewardLines preview={preview} copilotName={(copilot && getEmpName(copilot)) ?? ''} />
                <CouponChoice coupons={coupons} chosen={chosen} preview={preview} onChoose={setChosen} />
              </>
            )}
            <AirportReportButton departureIcao={offer.departure} arrivalIcao={offer.arrival} />
          </div>
        </div>
      </div>
      <AcceptBar offer={offer} distNm={distNm ?? null} acceptance={acceptance} />
    </section>
  );
};

/** Shows the details of the offer that the player has opened. When the offer is gone, the list returns. */
export const SelectedOfferDetail = () => {
  const offer = useSelectedOffer();
  const isOver = offer === null;
  useEffect(() => {
    if (isOver) showMissionList();
  }, [isOver]);
  return offer && <OfferDetail key={offer.id} offer={offer} />;
};
