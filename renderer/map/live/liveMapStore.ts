/** Holds the other players who are in the air, as long as the player watches them on the world map. */
import { useEffect } from 'react';
import { create } from 'zustand';
import { applyLiveUserMessage, type LiveUsers, noLiveUsers } from '../../../rules/flight/otherPlayersInFlight.ts';
import type { LiveServerFrame } from '../../../rules/records/messagesAboutOtherPlayers.ts';

interface LiveMap extends LiveUsers {
  /** Whether the player wants to see the other players. This choice is kept when the map is closed. */
  readonly enabled: boolean;
  /** True only while `enabled` is true and the map is open. Otherwise `users` is empty. */
  readonly subscriptionActive: boolean;
  setEnabled(enabled: boolean): void;
  setSubscriptionActive(active: boolean): void;
  receiveFrame(frame: LiveServerFrame): void;
  clearUsers(): void;
  reset(): void;
}

export const useLiveMapStore = create<LiveMap>((set) => ({
  enabled: false,
  subscriptionActive: false,
  ...noLiveUsers,
  setEnabled: (enabled) => set(enabled ? { enabled } : { enabled, subscriptionActive: false, ...noLiveUsers }),
  setSubscriptionActive: (active) =>
    set(({ enabled }) => (active && enabled ? { subscriptionActive: true } : { subscriptionActive: false, ...noLiveUsers })),
  receiveFrame: (frame) => set((state) => (state.subscriptionActive ? applyLiveUserMessage(state, frame) : state)),
  clearUsers: () => set(noLiveUsers),
  reset: () => set({ enabled: false, subscriptionActive: false, ...noLiveUsers }),
}));

/** Receives the positions of the other players while the map is open. Only the world map uses this hook. */
export const useLiveUsersSubscription = (): void => {
  const { enabled, setSubscriptionActive } = useLiveMapStore();
  useEffect(() => {
    const subscribe = (active: boolean): void => {
      setSubscriptionActive(active);
      window.globalEventsAPI.setLiveUsersEnabled(active);
    };
    subscribe(enabled);
    return () => subscribe(false);
  }, [enabled, setSubscriptionActive]);
};
