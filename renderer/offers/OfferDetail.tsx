import { useEffect, useMemo, useState } from 'react';
import { radiusForAirportType } from '../../rules/flight/missionPhase.ts';
import { previewMissionReward } from '../../rules/missions/rewardPreview.ts';
import type { MissionOffer } from '../../rules/records/mission.ts';
import { type ChosenCoupons, chosenCoupons, couponEffects, type MissionCoupon } from '../../rules/records/missionCoupons.ts';
import { AirportFacilityButton } from '../airport/AirportFacilityButton.tsx';
import { AirportReportButton } from '../airport/AirportReportButton.tsx';
import { findCoupon, useCoupons } from '../market/items/useCoupons.ts';
import { coverPortrait, showList } from '../state/missionTab.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { useStaffStore } from '../state/staffStore.ts';
import { grouped } from '../texts/amounts.ts';
import { getLang } from '../texts/language.ts';
import { RATING_NAMES } from '../texts/ratingNames.ts';
import { getEmpName } from '../texts/recordTexts.ts';
import { fill, t } from '../texts/texts.ts';
import { getUtcNow } from '../time/utcTime.ts';
import { AcceptBar } from './AcceptBar.tsx';
import { AirportSide, plannedRunway } from './AirportSide.tsx';
import type { Acceptance } from './acceptOffer.ts';
import { CouponChoice } from './CouponChoice.tsx';
import { useDispatcherHere } from './dispatcherHere.ts';
import { OfferFacts } from './OfferFacts.tsx';
import './offerDetail.css';
import { useAircraftTypes, useAirport } from '../state/referenceData.ts';
import { describeOffer, type OfferWorld, type Route } from './offerDetails.ts';
import { PlanMismatch, PlanRow } from './PlanRow.tsx';
import { RewardLines } from './RewardLines.tsx';
import { RouteMap } from './RouteMap.tsx';
import { useLoadedAircraft, useRecognisedType } from './useLoadedAircraft.ts';
import { useOfferPlan } from './useOfferPlan.ts';
import { useOpenOffer } from './useOpenOffer.ts';

/** Returns the offer's two airports, or null until both are loaded. */
const useRoute = ({ departure, arrival }: MissionOffer): Route | null => {
  const [dep, arr] = [useAirport(departure), useAirport(arrival)];
  return useMemo(() => (dep && arr ? { dep, arr } : null), [dep, arr]);
};

const useOfferWorld = (): Omit<OfferWorld, 'loadedType'> => {
  const player = usePlayerStore();
  const employees = useStaffStore((staff) => staff.employees);
  const catalogue = useAircraftTypes();
  const { best, isEffective } = useDispatcherHere();
  return { player, employees, catalogue, dispatcher: isEffective ? best : null };
};

const Exam = ({ offer }: { readonly offer: MissionOffer }) => (
  <div className="exam">
    <h3>{t('mas_checkride_brief_label')}</h3>
    <p>{RATING_NAMES[offer.checkRideRatingIndex ?? 0]?.[getLang()] ?? offer.aircraftCategory}</p>
  </div>
);

const Notices = ({ dep, arr }: Route) => (
  <div className="hint">
    <p>{fill(t('mds_notice_start'), { radius: radiusForAirportType(dep.type) })}</p>
    <p>{fill(t('mds_notice_end'), { radius: radiusForAirportType(arr.type) })}</p>
  </div>
);

/** Shows where the flight goes, what it needs and pays, and the button that accepts it. */
const OfferDetail = ({ offer }: { readonly offer: MissionOffer }) => {
  const route = useRoute(offer);
  const coupons = useCoupons('[offers] no coupons:');
  const planning = useOfferPlan(offer);
  const [chosen, setChosen] = useState<ChosenCoupons>(() => chosenCoupons(() => null));
  const spent = (coupon: MissionCoupon) => findCoupon(coupons, chosen[`${coupon}ItemId`]);
  const mission = { ...offer, ...couponEffects((coupon) => spent(coupon)?.effect) };
  const world = useOfferWorld();
  const recognised = useRecognisedType();
  const planned = route && describeOffer(mission, route, { ...world, loadedType: null });
  const loaded = useLoadedAircraft(offer, planned);
  const isUsable = loaded.isFit && recognised?.cruise_speed_kts && recognised.fuel_burn_lph !== null;
  const details = route && isUsable ? describeOffer(mission, route, { ...world, loadedType: recognised }) : planned;
  const preview = details && !offer.isCheckRide ? previewMissionReward(details.preview, { now: getUtcNow() }) : null;

  const { distNm, assigned: type } = details ?? {};
  const flight = route && details && type ? { route, distNm: details.distNm, type, preview: details.preview } : null;
  const wish = { offer: mission, coupons: chosenCoupons((coupon) => spent(coupon)?.itemId ?? null), flight };
  const acceptance: Acceptance | null = offer.isCheckRide || flight ? wish : null;
  const copilot = details?.crew.copilot;
  return (
    <section className="offer-detail">
      <div className="briefing">
        {/* biome-ignore lint/a11y/noAutofocus: the card that had the focus is hidden now */}
        <button type="button" className="quiet" autoFocus onClick={() => showList()}>
          ← {t('mds_back')}
        </button>
        {route ? <RouteMap {...route} fixes={planning.plan?.fixes ?? null} hasTraffic /> : <div className="route-map" />}
        <PlanMismatch plan={planning.plan} />
        <div className="ends">
          <AirportSide icao={offer.departure} airport={route?.dep ?? null} planned={plannedRunway(planning.plan, 'dep')} />
          <p>
            ✈<b>{distNm ? `${grouped(distNm)} NM` : ''}</b>
          </p>
          <AirportSide icao={offer.arrival} airport={route?.arr ?? null} planned={plannedRunway(planning.plan, 'arr')}>
            <AirportFacilityButton icao={offer.arrival} onToggle={coverPortrait} />
          </AirportSide>
        </div>
        <div className="columns">
          <div>
            {route && details && (
              <>
                <OfferFacts offer={offer} route={route} details={details} loaded={loaded} />
                <PlanRow {...planning} />
                <Notices {...route} />
              </>
            )}
          </div>
          <div>
            {offer.isCheckRide ? (
              <Exam offer={offer} />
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
export const OfferBriefing = () => {
  const offer = useOpenOffer();
  const isOver = offer === null;
  useEffect(() => {
    if (isOver) showList();
  }, [isOver]);
  return offer && <OfferDetail key={offer.id} offer={offer} />;
};
