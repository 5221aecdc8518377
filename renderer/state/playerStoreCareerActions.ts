/**
 * Changes the player's experience, reputation and career on the page. The server's next answer replaces the experience and the
 * reputation.
 */
import type { StateCreator } from 'zustand';
import { reputationAfterChange } from '../../rules/company/reputation.ts';
import { calcEarnedMiles } from '../../rules/flight/earnedMiles.ts';
import { addUserXp } from '../../rules/staff/experiencePerLevel.ts';
import type { CompletedCareerFlight, PlayerCareerActions, PlayerStore } from './playerStoreTypes.ts';
import { saveUser } from './readAndWriteSave.ts';
import type { CareerStats } from './savedPlayer.ts';
import { announceUnlockedCheckRides } from './unlockedCheckRideMails.ts';

/**
 * Returns the career after one more flight. The best values, such as `bestDistanceNm`, are always computed here, even if the
 * server sends the totals.
 */
const nextCareer = (
  career: CareerStats,
  { flightTime, distanceNm, earnings, landingFpm, serverCareer }: CompletedCareerFlight,
): CareerStats => {
  const landed = typeof landingFpm === 'number' && Number.isFinite(landingFpm) && landingFpm > 0;
  const serverSeconds = serverCareer?.total_flight_sec;
  return {
    totalFlights: serverCareer?.total_flights ?? career.totalFlights + 1,
    totalFlightTime: serverSeconds === undefined ? career.totalFlightTime + flightTime : serverSeconds / 60,
    totalDistanceNm: serverCareer?.total_distance_nm ?? career.totalDistanceNm + distanceNm,
    totalEarnings: serverCareer?.total_earnings ?? career.totalEarnings + earnings,
    totalLandingFpm: career.totalLandingFpm + (landed ? landingFpm : 0),
    totalLandingCount: career.totalLandingCount + (landed ? 1 : 0),
    bestSingleEarnings: Math.max(career.bestSingleEarnings, earnings),
    bestDistanceNm: Math.max(career.bestDistanceNm, distanceNm),
    bestFlightTime: Math.max(career.bestFlightTime, flightTime),
  };
};

export const createPlayerCareerActions: StateCreator<PlayerStore, [], [], PlayerCareerActions> = (set, get) => ({
  addUserXp: (amount) => {
    if (amount === 0) return;
    const { level, xp, pilotRatingIndex } = get();
    const risen = addUserXp({ level, xp }, amount);
    set({ level: risen.level, xp: risen.xp });
    announceUnlockedCheckRides(level, risen.level, pilotRatingIndex);
  },
  markLevelUpModalShown: (level) => {
    if (level <= get().levelUpModalLevel) return;
    set({ levelUpModalLevel: level });
    saveUser({ level_up_modal_level: level });
  },
  updateCareerStats: (flown) => {
    const careerStats = nextCareer(get().careerStats, flown);
    set({ careerStats });
    return {
      total_flights: careerStats.totalFlights,
      total_flight_time: careerStats.totalFlightTime,
      total_distance_nm: careerStats.totalDistanceNm,
      total_earnings: careerStats.totalEarnings,
      total_landing_fpm: careerStats.totalLandingFpm,
      total_landing_count: careerStats.totalLandingCount,
      best_single_earnings: careerStats.bestSingleEarnings,
      best_distance_nm: careerStats.bestDistanceNm,
      best_flight_time: careerStats.bestFlightTime,
    };
  },
  addReputation: (change, { flat = false } = {}) =>
    set(({ reputation }) => ({ reputation: reputationAfterChange(reputation, change, { flat }) })),
  addFlightSeconds: (seconds) => {
    const { flightSecondsAccumulator, specialCurrency } = get();
    const { miles, rest } = calcEarnedMiles(flightSecondsAccumulator, seconds);
    set({ flightSecondsAccumulator: rest, specialCurrency: specialCurrency + miles });
    return miles;
  },
  setCheckRideStatus: (checkRideStatus) => set({ checkRideStatus }),
  addCheckRidePaidRating: (ratingIndex) => {
    const { checkRidePaidRatings: paid } = get();
    if (paid.includes(ratingIndex)) return;
    const checkRidePaidRatings = [...paid, ratingIndex];
    set({ checkRidePaidRatings });
    saveUser({ check_ride_paid_ratings: JSON.stringify(checkRidePaidRatings) });
  },
});
