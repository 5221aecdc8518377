/** Copies the server's answers about player and company into the store. The main process has already saved them. */
import type { StateCreator } from 'zustand';
import type { PlayerStore, PlayerUpdatesFromServer } from './playerStoreTypes.ts';
import { ensureCheckRideEmailNotices } from './unlockedCheckRideMails.ts';

export const createPlayerUpdatesFromServer: StateCreator<PlayerStore, [], [], PlayerUpdatesFromServer> = (set, get) => ({
  applyServerEconomy: (economy) => {
    const { economyVersion } = get();
    const version = economy.version ?? economyVersion;
    if (version !== null && economyVersion !== null && version < economyVersion) return;
    set({
      balance: economy.balance,
      specialCurrency: economy.special_currency,
      loanAmount: economy.loan_amount,
      xp: economy.xp,
      level: economy.level,
      reputation: economy.reputation,
      flightSecondsAccumulator: economy.flight_seconds_acc,
      lastInterestDate: economy.last_settled_at ?? '',
      settlementCycleStartedAt: economy.cycle_started_at,
      nextSettlementAt: economy.next_settlement_at,
      economyVersion: version,
    });
    ensureCheckRideEmailNotices().catch((error) => console.error('[CheckRideEmail]', error));
  },
  applyAircraftInstanceMap: (linked) => {
    const instanceIds = new Map(linked.map(({ localId, instanceId }) => [localId, instanceId]));
    const { aircraft } = get();
    const identified = aircraft.map((each) => {
      const server_instance_id = instanceIds.get(each.id);
      return server_instance_id && server_instance_id !== each.server_instance_id ? { ...each, server_instance_id } : each;
    });
    if (identified.some((each, index) => each !== aircraft[index])) set({ aircraft: identified });
  },
  applyServerVisitedAirports: (codes) => {
    const known = codes.map((code) => code.trim().toUpperCase()).filter(Boolean);
    set({ visitedAirports: [...new Set(known)] });
  },
  applyServerPity: (counts) => set(({ gachaPityCount }) => ({ gachaPityCount: { ...gachaPityCount, ...counts } })),
});
