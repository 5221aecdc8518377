/** Reads the player and the company from the save. Every field gets a value, even when the save holds none. */
import type { LoadSyncSnapshot } from '../../bridge/gameState.ts';
import { checkRideStatusShape } from '../../rules/records/missionShapes.ts';
import type { CheckRideStatus, DrawsSinceTopGradeEmployee, UserStatusRow } from '../../rules/records/player.ts';
import { getLastMondayUtc } from '../../rules/times.ts';
import { absentIfUnfit, fittingEntries, number, parseAndCheckJson, shapeWithFields } from '../../rules/valueShapes.ts';
import { type OwnedAircraft, rowsToFleet } from './ownedAircraft.ts';

export interface CareerStats {
  readonly totalFlights: number;
  /** `totalFlightTime` and `bestFlightTime` are in minutes. */
  readonly totalFlightTime: number;
  readonly totalDistanceNm: number;
  readonly totalEarnings: number;
  /** The sum of the touchdown speeds of all `totalLandingCount` landings, in feet per minute. */
  readonly totalLandingFpm: number;
  readonly totalLandingCount: number;
  readonly bestSingleEarnings: number;
  readonly bestDistanceNm: number;
  readonly bestFlightTime: number;
}

export interface SavedPlayer {
  readonly companyName: string;
  readonly companyTag: string | null;
  readonly playerName: string;
  readonly balance: number;
  readonly currentAirportIcao: string;
  readonly aircraft: readonly OwnedAircraft[];
  /** 0 to 100. */
  readonly reputation: number;
  readonly loanAmount: number;
  readonly simbriefId: string;
  /** The experience since the last level was reached. */
  readonly xp: number;
  readonly level: number;
  readonly visitedAirports: readonly string[];
  /**
   * The date or the ISO time of the last weekly settlement. Before the first settlement, this is empty or a substitute, such as
   * the Monday of this week.
   */
  readonly lastInterestDate: string;
  /**
   * When the current period between two weekly settlements began. This and `nextSettlementAt` are ISO times, or empty while they
   * aren't known.
   */
  readonly settlementCycleStartedAt: string;
  readonly nextSettlementAt: string;
  /** The first is the main hub. */
  readonly hubIcaos: readonly string[];
  readonly officeLevel: number;
  readonly careerStats: CareerStats;
  /** Local id of the aircraft that the player flies. */
  readonly assignedAircraftId: number | null;
  /** 10 when the tutorial is over. */
  readonly tutorialStep: number;
  readonly levelUpModalLevel: number;
  /** The player's miles. */
  readonly specialCurrency: number;
  readonly trainingManual: number;
  readonly gachaPityCount: DrawsSinceTopGradeEmployee;
  readonly hubTransferUsed: number;
  /** The index of the rating in `pilotLicenceRatings`. */
  readonly pilotRatingIndex: number;
  /** The index of the last rating that the player has gained in a check ride. Ratings gained in another way don't count. */
  readonly pilotRatingUnlockLevel: number;
  readonly checkRideStatus: CheckRideStatus | null;
  /** The ratings for whose check ride the player has paid, as indexes of `pilotLicenceRatings`. */
  readonly checkRidePaidRatings: readonly number[];
  /** The seconds of flight that count towards the player's next coin, called a mile. */
  readonly flightSecondsAccumulator: number;
}

const countAll = (count: number): DrawsSinceTopGradeEmployee => ({ PILOT: count, DISPATCHER: count, MECHANIC: count, HR: count });

const count = absentIfUnfit(number);
const pityCounts = shapeWithFields<Partial<DrawsSinceTopGradeEmployee>>({
  PILOT: count,
  DISPATCHER: count,
  MECHANIC: count,
  HR: count,
});

/**
 * For each role, reads the number of random draws since the last candidate of the highest grade. Old saves hold one number for
 * all roles.
 */
const parsePityCounts = (stored: unknown): DrawsSinceTopGradeEmployee => {
  if (typeof stored === 'number') return countAll(stored);
  return { ...countAll(0), ...parseAndCheckJson(stored, pityCounts) };
};

const readCareer = (user: Partial<UserStatusRow>): CareerStats => ({
  totalFlights: user.total_flights ?? 0,
  totalFlightTime: user.total_flight_time ?? 0,
  totalDistanceNm: user.total_distance_nm ?? 0,
  totalEarnings: user.total_earnings ?? 0,
  totalLandingFpm: user.total_landing_fpm ?? 0,
  totalLandingCount: user.total_landing_count ?? 0,
  bestSingleEarnings: user.best_single_earnings ?? 0,
  bestDistanceNm: user.best_distance_nm ?? 0,
  bestFlightTime: user.best_flight_time ?? 0,
});

export const loadFromDb = (snapshot: LoadSyncSnapshot | null): SavedPlayer => {
  const saved: Partial<LoadSyncSnapshot> = snapshot ?? {};
  const user: Partial<UserStatusRow> = saved.user ?? {};
  return {
    companyName: user.company_name || '하늘빛 항공',
    companyTag: user.company_tag ?? null,
    playerName: user.player_name || '기장',
    balance: user.balance ?? 100_000,
    currentAirportIcao: user.current_airport_icao || 'RKSI',
    aircraft: rowsToFleet(saved.aircraft ?? []),
    reputation: user.reputation ?? 20,
    loanAmount: user.loan_amount ?? 0,
    simbriefId: user.simbrief_id ?? '',
    xp: user.xp ?? 0,
    level: user.level ?? 1,
    visitedAirports: saved.visited ?? [],
    lastInterestDate: user.last_interest_date || getLastMondayUtc(Date.now()),
    settlementCycleStartedAt: user.settlement_cycle_started_at ?? '',
    nextSettlementAt: user.next_settlement_at ?? '',
    hubIcaos: saved.hubs ?? [],
    officeLevel: user.office_level ?? 1,
    careerStats: readCareer(user),
    assignedAircraftId: user.assigned_aircraft_id ?? null,
    tutorialStep: user.tutorial_step ?? 10,
    levelUpModalLevel: user.level_up_modal_level ?? 0,
    specialCurrency: user.special_currency ?? 0,
    trainingManual: user.training_manual ?? 0,
    gachaPityCount: parsePityCounts(user.gacha_pity_count),
    hubTransferUsed: user.hub_transfer_used ?? 0,
    pilotRatingIndex: user.pilot_rating_index ?? 0,
    pilotRatingUnlockLevel: user.pilot_rating_unlock_level ?? 1,
    checkRideStatus: parseAndCheckJson(user.check_ride_status, checkRideStatusShape),
    checkRidePaidRatings: parseAndCheckJson(user.check_ride_paid_ratings, fittingEntries(number)) ?? [],
    flightSecondsAccumulator: user.flight_seconds_accumulator ?? 0,
  };
};
