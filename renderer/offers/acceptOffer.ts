/** Accepts an offer: the server signs it, and the main process stores it as the active mission. */
import { ferrySpeedKts, litresPerHour } from '../../rules/fleet/ferry.ts';
import { resolveMissionDispatcher } from '../../rules/missions/bestDispatcherForMission.ts';
import { explainFailedOfferAcceptance } from '../../rules/missions/failedOfferAcceptance.ts';
import { MISSION_DURATION_MIN } from '../../rules/missions/offerLifetime.ts';
import { previewMissionReward, type RewardPreviewInput } from '../../rules/missions/rewardPreview.ts';
import type { CatalogueAircraft } from '../../rules/records/aircraft.ts';
import type { AirportWithRunways } from '../../rules/records/airports.ts';
import type { ActiveMission, MissionOffer, SignedOfferFields } from '../../rules/records/mission.ts';
import type { ChosenCoupons } from '../../rules/records/missionCoupons.ts';
import { activeMissionShape } from '../../rules/records/missionShapes.ts';
import type { V1Failure } from '../../rules/records/server/callResult.ts';
import type { ServerReplyData } from '../../rules/records/server/calls.ts';
import type { AirportOnOfferRoute, OfferProposal, SignedOffer } from '../../rules/records/server/missionCalls.ts';
import { readRefusalCode } from '../../rules/serverRefusalReason.ts';
import { findPilotInSeat } from '../../rules/staff/aircraftAndCrewAvailability.ts';
import { parseAndCheckJson } from '../../rules/valueShapes.ts';
import { initialMissionProgressJson } from '../state/missionProgress.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { areMissionDetailsShown } from '../state/missionTab.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { settle } from '../state/settle.ts';
import { useStaffStore } from '../state/staffStore.ts';
import { checkForUnansweredContractClaim } from '../state/unansweredContractClaim.ts';
import { tellPlayerWishOutcome } from '../state/wishOutcomes.ts';
import { fill, t } from '../texts/texts.ts';
import { getUtcNow } from '../time/utcTime.ts';
import type { RouteAirports } from './computeOfferDetails.ts';

export interface OfferToAccept {
  /** The offer with the effects of the chosen coupons. */
  readonly offer: ActiveMission;
  readonly coupons: ChosenCoupons;
  /**
   * What the server needs to sign the offer. Null for a check ride: the server signed it when the player paid for it, and it
   * isn't flown in one of the company's aircraft.
   */
  readonly flight: {
    readonly route: RouteAirports;
    readonly distNm: number;
    /** The type of the aircraft that the player has boarded. */
    readonly type: CatalogueAircraft;
    readonly preview: RewardPreviewInput;
  } | null;
}

type SignedOffers = ServerReplyData<'POST /v1/missions/sign-offers'>;

/** Thrown when an offer isn't accepted. The message is the text that the player reads. */
class Refused extends Error {}

export const acceptErrorText = (code: string, message?: string): string => {
  const { textKey, values = {} } = explainFailedOfferAcceptance(code, message);
  return fill(t(textKey), values);
};

const proposedAirport = ({ icao, lat, lon, type, iso_country, continent }: AirportWithRunways): AirportOnOfferRoute => ({
  icao,
  lat,
  lon,
  airport_type: type,
  country_code: iso_country,
  continent,
  has_lighting: 0,
});

const proposeOffer = (offer: MissionOffer, { route, distNm, type }: NonNullable<OfferToAccept['flight']>): OfferProposal => {
  const { missionType, resolvedCategory: missionClass = 'Single', durationOffsetMin = 0 } = offer;
  if (type.category === 'Military' || type.category === 'Drone') throw new Refused(t('mds_err_ac_ineligible'));
  return {
    arr_icao: offer.arrival,
    mission_type: missionType,
    category: offer.aircraftCategory,
    load_factor: offer.loadFactor ?? 0,
    variation: offer.variation ?? 1,
    cargo_label: offer.cargoLabel ?? null,
    duration_sec: (MISSION_DURATION_MIN[missionType] + durationOffsetMin) * 60,
    route: { dep: proposedAirport(route.dep), arr: proposedAirport(route.arr), distance_nm: distNm },
    reward_basis: {
      aircraft_type_id: type.aircraft_id,
      reward_category: type.category,
      max_pax: type.max_pax,
      cargo_cap_kg: type.cargo_capacity_kg,
      fuel_burn_lph: litresPerHour(type.fuel_burn_lph, missionClass),
      mtow_lbs: type.mtow_lbs,
      cruise_speed_kts: ferrySpeedKts(type.cruise_speed_kts, missionClass),
      premium_reward_multiplier: type.premium_reward_multiplier ?? 1,
    },
  };
};

/** Reads the signed offer, and adds the Japanese name of the company's own dispatcher, which the server might not know. */
const readSignedOffer = ({ dispatcher_snapshot: snapshot, ...signed }: SignedOffer): SignedOfferFields => {
  const { employees } = useStaffStore.getState();
  const own = employees.find(({ server_instance_id }) => server_instance_id && server_instance_id === snapshot?.instance_id);
  return {
    offerId: signed.offer_id,
    token: signed.token,
    expiresAt: signed.expires_at,
    cashPolicyVersion: signed.cash_policy_version,
    dispatcherSnapshot: snapshot && { ...snapshot, name_jp: own?.name_jp ?? snapshot.name_jp ?? null },
  };
};

const signOffer = async ({ offer, flight }: OfferToAccept, aircraftId: number | null): Promise<SignedOfferFields> => {
  if (offer.token) return { offerId: '', ...offer, token: offer.token };
  if (!flight) throw new Refused(t('mds_accept_offer_unsigned'));
  const refuse = (failure: V1Failure): never => {
    // "MISSION_IN_PROGRESS" means that the company already has a mission on the server. It might be a contract that the player
    // has claimed, if the answer to the claim was lost. So the page looks for such a contract.
    if (readRefusalCode(failure) === 'MISSION_IN_PROGRESS') checkForUnansweredContractClaim();
    throw new Refused(acceptErrorText(failure.code, failure.message));
  };
  return settle<SignedOffers, SignedOfferFields>(
    window.v1API.missionSignOffers(offer.departure, aircraftId, [proposeOffer(offer, flight)]),
    {
      done: ({ offers: [signed], rejected }) => {
        if (signed) return readSignedOffer(signed);
        console.warn('[offers] the server signed nothing:', rejected);
        throw new Refused(t('mds_accept_offer_unsigned'));
      },
      refused: refuse,
      unanswered: (failure) => {
        // Status 0 means that the request never reached the server. The page doesn't repeat it, because the player can click
        // again.
        if (failure.status === 0) throw new Refused(t('mds_accept_offer_unsigned'));
        return refuse(failure);
      },
    },
  );
};

const missionOf = ({ offer, flight }: OfferToAccept, signed: SignedOfferFields, aircraftId: number | null): ActiveMission => {
  const mission = { ...offer, ...signed };
  if (!flight || aircraftId === null) return mission;
  const { employees } = useStaffStore.getState();
  // If the server doesn't name a dispatcher, the mission gets the one from the preview that the player has seen.
  const isNamed = signed.dispatcherSnapshot !== undefined;
  const dispatcher = isNamed ? resolveMissionDispatcher(signed, employees) : flight.preview.dispatcher;
  return {
    ...mission,
    expectedNetProfit: previewMissionReward({ ...flight.preview, mission, dispatcher }, { now: getUtcNow() }).net,
    selectedAircraftId: aircraftId,
    copilotHiredId: findPilotInSeat(employees, aircraftId, 'COPILOT')?.hired_id ?? null,
  };
};

/**
 * Sends the mission to the main process. Returns true when the server hasn't answered yet: `onMissionAcceptanceState` then
 * reports the result later.
 */
const storeMission = async (mission: ActiveMission, coupons: ChosenCoupons): Promise<boolean> => {
  const answer = await window.v1API.missionAcceptWithItems({
    offerToken: mission.token ?? '',
    missionId: mission.id,
    missionJson: JSON.stringify(mission),
    progressJson: initialMissionProgressJson(),
    ...coupons,
    undergroundEmailId: (mission.isUnderground && mission.undergroundEmailId) || null,
  });
  if (answer.state === 'PENDING') return true;
  if (answer.state === 'FAILED') throw new Refused(acceptErrorText(answer.code, answer.message));
  if (answer.state !== 'ACCEPTED') throw new Refused(acceptErrorText('MISSION_ACCEPTANCE_STATE_MISSING'));
  const accepted = parseAndCheckJson(answer.missionJson, activeMissionShape);
  if (!accepted || !useMissionStore.getState().activatePersistedMission(accepted))
    throw new Refused(t('mds_accept_offer_unsigned'));
  return false;
};

const awaited = new Map<string, Promise<string | null>>();
/**
 * Returns the result of an acceptance that is still under way, so that the offer can show it when the player opens the offer
 * again.
 */
export const findRunningAcceptance = (offerId: string): Promise<string | null> | undefined => awaited.get(offerId);

/** Tells the player why an offer wasn't accepted, unless its details are open: they show the reason themselves. */
export const tellOfferRefusal = (offerId: string, reason: string): void => {
  if (!areMissionDetailsShown(offerId)) tellPlayerWishOutcome(`${t('mds_accept')}\n${reason}`);
};

/**
 * Accepts an offer. Returns null, or a text that tells the player why this failed. Does nothing while another acceptance is under
 * way.
 */
export const acceptOffer = async (acceptance: OfferToAccept): Promise<string | null> => {
  const { id } = acceptance.offer;
  if (!useMissionStore.getState().beginMissionAcceptance(id)) return null;
  const ended = signAndStore(acceptance).finally(() => awaited.delete(id));
  awaited.set(id, ended);
  return ended;
};

const signAndStore = async (acceptance: OfferToAccept): Promise<string | null> => {
  const { offer, coupons, flight } = acceptance;
  const aircraftId = flight && usePlayerStore.getState().assignedAircraftId;
  let isPending = false;
  try {
    const signed = await signOffer(acceptance, aircraftId);
    isPending = await storeMission(missionOf(acceptance, signed, aircraftId), coupons);
    return null;
  } catch (error) {
    if (error instanceof Refused) return error.message;
    console.error('[offers] acceptance failed:', error);
    return t('mds_accept_offer_unsigned');
  } finally {
    if (!isPending) useMissionStore.getState().finishMissionAcceptance(offer.id);
  }
};
