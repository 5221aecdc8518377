/** From the player's click to the active mission: the server signs the offer, the main process stores the mission. */
import { ferrySpeedKts, litresPerHour } from '../../rules/fleet/ferry.ts';
import { readAcceptFailure } from '../../rules/missions/acceptFailure.ts';
import { resolveMissionDispatcher } from '../../rules/missions/dispatcher.ts';
import { MISSION_DURATION_MIN } from '../../rules/missions/lifetime.ts';
import { previewMissionReward, type RewardPreviewInput } from '../../rules/missions/rewardPreview.ts';
import type { CatalogueAircraft } from '../../rules/records/aircraft.ts';
import type { AirportWithRunways } from '../../rules/records/airports.ts';
import type { ActiveMission, MissionOffer, SignedFields } from '../../rules/records/mission.ts';
import type { ChosenCoupons } from '../../rules/records/missionCoupons.ts';
import { storedMission } from '../../rules/records/missionShapes.ts';
import type { ServerReplyData } from '../../rules/records/server/calls.ts';
import type { OfferProposal, ProposedAirport, SignedOffer } from '../../rules/records/server/missionCalls.ts';
import type { V1Failure } from '../../rules/records/server/result.ts';
import { reasonOf } from '../../rules/serverRefusal.ts';
import { readStored } from '../../rules/shapes.ts';
import { tellLateNews } from '../state/lateNews.ts';
import { lookForLostClaim } from '../state/lostClaim.ts';
import { initialMissionProgressJson } from '../state/missionProgress.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { isInSight } from '../state/missionTab.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { settle } from '../state/settle.ts';
import { useStaffStore } from '../state/staffStore.ts';
import { fill, t } from '../texts/texts.ts';
import { getUtcNow } from '../time/utcTime.ts';
import type { Route } from './offerDetails.ts';

export interface Acceptance {
  /** With what its coupons do. */
  readonly offer: ActiveMission;
  readonly coupons: ChosenCoupons;
  /** Null for a check ride: it was signed when the player paid for it, and is flown in no aircraft of the company. */
  readonly flight: {
    readonly route: Route;
    readonly distNm: number;
    /** On board of which the player is. */
    readonly type: CatalogueAircraft;
    readonly preview: RewardPreviewInput;
  } | null;
}

type SignedOffers = ServerReplyData<'POST /v1/missions/sign-offers'>;

/** Carries the text that the player reads. */
class Refused extends Error {}

export const acceptErrorText = (code: string, message?: string): string => {
  const { textKey, values = {} } = readAcceptFailure(code, message);
  return fill(t(textKey), values);
};

const proposedAirport = ({ icao, lat, lon, type, iso_country, continent }: AirportWithRunways): ProposedAirport => ({
  icao,
  lat,
  lon,
  airport_type: type,
  country_code: iso_country,
  continent,
  has_lighting: 0,
});

const proposeOffer = (offer: MissionOffer, { route, distNm, type }: NonNullable<Acceptance['flight']>): OfferProposal => {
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

/** The server doesn't know every language's name of the dispatcher. */
const readSignedOffer = ({ dispatcher_snapshot: snapshot, ...signed }: SignedOffer): SignedFields => {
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

const signOffer = async ({ offer, flight }: Acceptance, aircraftId: number | null): Promise<SignedFields> => {
  if (offer.token) return { offerId: '', ...offer, token: offer.token };
  if (!flight) throw new Refused(t('mds_accept_offer_unsigned'));
  const refuse = (failure: V1Failure): never => {
    // One of which the page knows nothing: else it wouldn't have asked.
    if (reasonOf(failure) === 'MISSION_IN_PROGRESS') lookForLostClaim();
    throw new Refused(acceptErrorText(failure.code, failure.message));
  };
  return settle<SignedOffers, SignedFields>(
    window.v1API.missionSignOffers(offer.departure, aircraftId, [proposeOffer(offer, flight)]),
    {
      done: ({ offers: [signed], rejected }) => {
        if (signed) return readSignedOffer(signed);
        console.warn('[offers] the server signed nothing:', rejected);
        throw new Refused(t('mds_accept_offer_unsigned'));
      },
      refused: refuse,
      unanswered: (failure) => {
        // Signing costs nothing, and the next click asks again.
        if (failure.status === 0) throw new Refused(t('mds_accept_offer_unsigned'));
        return refuse(failure);
      },
    },
  );
};

const missionOf = ({ offer, flight }: Acceptance, signed: SignedFields, aircraftId: number | null): ActiveMission => {
  const mission = { ...offer, ...signed };
  if (!flight || aircraftId === null) return mission;
  const { employees } = useStaffStore.getState();
  const copilot = employees.find(
    ({ role, pilot_slot, assigned_aircraft_id }) =>
      role === 'PILOT' && pilot_slot === 'COPILOT' && assigned_aircraft_id === aircraftId,
  );
  // A server that names none leaves the one whom the player has seen.
  const isNamed = signed.dispatcherSnapshot !== undefined;
  const dispatcher = isNamed ? resolveMissionDispatcher(signed, employees) : flight.preview.dispatcher;
  return {
    ...mission,
    expectedNetProfit: previewMissionReward({ ...flight.preview, mission, dispatcher }, { now: getUtcNow() }).net,
    selectedAircraftId: aircraftId,
    copilotHiredId: copilot?.hired_id ?? null,
  };
};

/** True while the main process still works on it: it tells when it is done. */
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
  const accepted = readStored(answer.missionJson, storedMission);
  if (!accepted || !useMissionStore.getState().activatePersistedMission(accepted))
    throw new Refused(t('mds_accept_offer_unsigned'));
  return false;
};

const awaited = new Map<string, Promise<string | null>>();
/** While whoever has accepted it is still waiting: he reads himself what becomes of it. */
export const findAwaited = (offerId: string): Promise<string | null> | undefined => awaited.get(offerId);

/** Beside the offer stands why it wasn't accepted. Who looks at something else by now reads it there. */
export const tellRefusal = (offerId: string, reason: string): void => {
  if (!isInSight(offerId)) tellLateNews(`${t('mds_accept')}\n${reason}`);
};

/** The text of a refusal, or null. One at a time: a second click changes nothing. */
export const acceptOffer = async (acceptance: Acceptance): Promise<string | null> => {
  const { id } = acceptance.offer;
  if (!useMissionStore.getState().beginMissionAcceptance(id)) return null;
  const ended = signAndStore(acceptance).finally(() => awaited.delete(id));
  awaited.set(id, ended);
  return ended;
};

const signAndStore = async (acceptance: Acceptance): Promise<string | null> => {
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
