/** Stores what the company is worth today, for the chart of its net worth, and sends the amount to the leaderboard. */
import { calcTotalAssets } from '../../rules/company/valuation.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { leaderboardEntry } from './playerProfileUpload.ts';

export const readTotalAssets = async (): Promise<number> => {
  const types = new Map((await window.aircraftAPI.getAll()).map((type) => [type.aircraft_id, type]));
  const { aircraft, balance, loanAmount } = usePlayerStore.getState();
  return calcTotalAssets((id) => types.get(id), aircraft, balance, loanAmount);
};

/** Stores one snapshot for each day in UTC. A later snapshot of the same day replaces the earlier one. */
export const recordCurrentNetWorthSnapshot = async (): Promise<void> => {
  try {
    const date = new Date().toISOString().slice(0, 10);
    await window.flightLogAPI.upsertNetWorth({ date, net_worth: await readTotalAssets() });
  } catch (error) {
    console.error('[recordNetWorthSnapshot]', error);
  }
};

export const submitCurrentLeaderboardSnapshot = async (): Promise<void> => {
  try {
    const status = await window.authAPI.getStatus();
    if (!status.loggedIn || !status.google_sub) return;
    const totalAssets = await readTotalAssets();
    const { totalDistanceNm, totalFlightTime, totalFlights } = usePlayerStore.getState().careerStats;
    const career = { totalDistanceNm, totalFlightTime, totalFlights };
    await window.leaderboardAPI.submit(leaderboardEntry({ googleSub: status.google_sub, totalAssets, ...career }));
  } catch (error) {
    console.error('[submitLeaderboardSnapshot]', error);
  }
};
