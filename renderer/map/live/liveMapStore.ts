/** The other players in the air, as long as the player watches them on the world map. */
import { useEffect } from 'react';
import { create } from 'zustand';
import { applyLiveFrame, type LiveUsers, nobodySeen } from '../../../rules/flight/liveUsers.ts';
import type { LiveServerFrame } from '../../../rules/records/liveUsers.ts';

interface LiveMap extends LiveUsers {
  /** The player's switch; it outlasts the map. */
  readonly enabled: boolean;
  /** Only while the map is open too. Without it there is nobody. */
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
  ...nobodySeen,
  setEnabled: (enabled) => set(enabled ? { enabled } : { enabled, subscriptionActive: false, ...nobodySeen }),
  setSubscriptionActive: (active) =>
    set(({ enabled }) => (active && enabled ? { subscriptionActive: true } : { subscriptionActive: false, ...nobodySeen })),
  receiveFrame: (frame) => set((state) => (state.subscriptionActive ? applyLiveFrame(state, frame) : state)),
  clearUsers: () => set(nobodySeen),
  reset: () => set({ enabled: false, subscriptionActive: false, ...nobodySeen }),
}));

/** For the open map alone. */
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
