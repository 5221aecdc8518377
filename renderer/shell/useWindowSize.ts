import { useSyncExternalStore } from 'react';

const subscribe = (changed: () => void) => {
  window.addEventListener('resize', changed);
  return () => window.removeEventListener('resize', changed);
};

// One text, so that React can tell whether it changed.
const readSize = () => `${window.innerWidth} × ${window.innerHeight}`;

/** The window's present content size, as a player reads it. */
export const useWindowSize = (): string => useSyncExternalStore(subscribe, readSize);
