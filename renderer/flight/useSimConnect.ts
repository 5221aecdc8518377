import { useEffect } from 'react';
import { ensureListeners } from './simConnectListeners.ts';
import { type SimConnect, useSimConnectStore } from './simConnectStore.ts';

/** Everything that is known of the simulator; renders its user again with each sample. */
const useSimConnect = (): SimConnect => {
  useEffect(ensureListeners, []);
  return useSimConnectStore();
};

/** The same, as the screens of the flight call it. */
export const useGameFlightInput = useSimConnect;
