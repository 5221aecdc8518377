/** Asks the page to save its active mission, and waits a moment for the answer. */
import { randomUUID } from 'node:crypto';
import type { Clock } from '../clock.ts';

const answerWithinMs = 1500;

export interface MissionSaveRequestsToPage {
  /** True when the page has saved its mission. */
  requestRendererMissionCheckpoint(): Promise<boolean>;
  /**
   * To be called with the page's answer. If `saved` is left out, the mission counts as saved. A late or unknown answer changes
   * nothing.
   */
  complete(requestId: string, saved?: boolean): void;
}

interface CheckpointPage {
  readonly hasPage: () => boolean;
  readonly ask: (requestId: string) => void;
  readonly clock: Clock;
}

export const createMissionSaveRequestsToPage = ({ hasPage, ask, clock }: CheckpointPage): MissionSaveRequestsToPage => {
  const missionCheckpointWaiters = new Map<string, (saved: boolean) => void>();
  return {
    requestRendererMissionCheckpoint: async () => {
      if (!hasPage()) return false;
      const requestId = randomUUID();
      const saved = new Promise<boolean>((resolve) => {
        const cancel = clock.giveUpAfter(answerWithinMs, () => missionCheckpointWaiters.get(requestId)?.(false));
        missionCheckpointWaiters.set(requestId, (answer) => {
          cancel();
          missionCheckpointWaiters.delete(requestId);
          resolve(answer);
        });
      });
      ask(requestId);
      return saved;
    },
    complete: (requestId, saved = true) => missionCheckpointWaiters.get(requestId)?.(saved),
  };
};
