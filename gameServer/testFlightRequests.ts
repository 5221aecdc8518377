/** For tests: the requests with which a client accepts an offer and lands its flight. */
import type { AiMissionCandidate } from '../rules/records/autonomousMissions.ts';
import type { FlightPriceRequest, OfferProposal } from '../rules/records/server/missionCalls.ts';
import type { TestPlayer } from './testPlayer.ts';

const airport = (icao: string) => ({
  icao,
  lat: 0,
  lon: 0,
  airport_type: 'large_airport' as const,
  country_code: 'KR',
  continent: 'AS',
  has_lighting: 0,
});

/** The client's proposal for a flight from Incheon to Gimpo. */
export const incheonToGimpoProposal: OfferProposal = {
  arr_icao: 'RKSS',
  mission_type: 'PAX',
  category: 'Single',
  load_factor: 0.9,
  variation: 1,
  cargo_label: null,
  duration_sec: 21_600,
  route: { dep: airport('RKSI'), arr: airport('RKSS'), distance_nm: 17 },
  reward_basis: {
    aircraft_type_id: 'SP002',
    reward_category: 'Single Piston',
    max_pax: 3,
    cargo_cap_kg: 100,
    fuel_burn_lph: 30,
    mtow_lbs: 2550,
    cruise_speed_kts: 120,
    premium_reward_multiplier: 1,
  },
};

/** A flight for a hired crew, from Incheon to Jeju: 238 nautical miles, an hour and 57 minutes. */
export const exampleCrewFlight: AiMissionCandidate = {
  departure: 'RKSI',
  arrival: 'RKPC',
  missionType: 'PAX',
  aircraftCategory: 'Single',
  loadFactor: 0.9,
  variation: 1.4,
  durationOffsetMin: 0,
};

/** Makes the server sign an offer, and returns the offer's token. */
export const acceptOffer = async (
  player: TestPlayer,
  aircraftId: string,
  changes: Partial<OfferProposal> = {},
  dep_icao = 'RKSI',
): Promise<string> => {
  const { offers } = await player.call('POST /v1/missions/sign-offers', {
    dep_icao,
    assigned_aircraft_instance_id: aircraftId,
    offers: [{ ...incheonToGimpoProposal, ...changes }],
  });
  if (!offers[0]) throw new Error('OFFER_REJECTED');
  return offers[0].token;
};

export const landFlight = (player: TestPlayer, token: string, aircraftId: string, changes: Partial<FlightPriceRequest> = {}) =>
  player.call('POST /v1/missions/prepare-complete', {
    offer_token: token,
    aircraft_instance_id: aircraftId,
    captain_instance_id: null,
    copilot_instance_id: null,
    xp_elapsed_sec: 600,
    time_policy: 'COMPLETE_CLICK_V1',
    landing_grade: 'Good',
    ...changes,
  });
