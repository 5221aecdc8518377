import { useEffect, useLayoutEffect, useRef } from 'react';
import { useMissionStore } from '../state/missionStore.ts';
import { useGameEntryStatus } from '../state/useGameEntryStatus.ts';
import { createBackgroundMusic } from './backgroundMusic.ts';

export const hasActiveMission = ({ activeMission, phase }: ReturnType<typeof useMissionStore.getState>): boolean =>
  activeMission !== null && phase !== 'COMPLETED';

/** To be used by `App`, so that the music goes on from screen to screen. */
export const useBackgroundMusic = (): void => {
  const music = useRef<ReturnType<typeof createBackgroundMusic>>(null);
  const { isStarted } = useGameEntryStatus();
  const missionId = useMissionStore(({ activeMission }) => activeMission?.id);
  const phase = useMissionStore((store) => store.phase);
  useLayoutEffect(() => {
    music.current = createBackgroundMusic({
      isEntered: () => useGameEntryStatus.getState().isStarted,
      hasMission: () => hasActiveMission(useMissionStore.getState()),
    });
    return () => music.current?.dispose();
  }, []);
  // biome-ignore lint/correctness/useExhaustiveDependencies: these values only decide when `followGame` reads the stores
  useEffect(() => music.current?.followGame(), [isStarted, missionId, phase]);
};
