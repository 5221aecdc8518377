/** Lets the page reload, resize or quit the game. Tells the page when the server shuts down, and when to save the mission. */
import { number, optional, text, trueOrFalse } from './checks.ts';
import type { MaintenanceState } from './serverShutdown.ts';
import { answersWith, carriesPayload, local, noArguments, oneWayMessage, push, request, sync, takesArguments } from './table.ts';

export const bridgeOnlyChannels = {
  getVersion: sync('app:get-version-sync', noArguments, answersWith<string>()),
  /** Asks the page to save its active mission. The main process waits a short time for `completeMissionCheckpoint`. */
  requestMissionCheckpoint: push('app:mission-checkpoint-request', carriesPayload<[requestId: string]>()),
  completeMissionCheckpoint: oneWayMessage(
    'app:mission-checkpoint-complete',
    takesArguments<[requestId: string, saved?: boolean]>(text, optional(trueOrFalse)),
  ),
} as const;

export const appAPI = {
  retryMaintenanceSettlement: request('app:maintenance-retry', noArguments, answersWith<void>()),
  getMaintenanceState: request('app:maintenance-state', noArguments, answersWith<MaintenanceState>()),
  onMaintenanceState: push('app:maintenance-state', carriesPayload<[state: MaintenanceState]>()),
  reload: request('app:reload', noArguments, answersWith<void>()),
  quit: request('app:quit', noArguments, answersWith<void>()),
  getVersion: local((_messages, version) => () => version),
  clearUnusedImageCache: local((messages) => () => messages.send('desktop:release-memory', [])),
  /** Called when the main process asks the page to save its mission. If the callback fails, the mission counts as not saved. */
  onMissionCheckpointRequested: local((messages) => (callback: () => void | Promise<void>) => {
    const { requestMissionCheckpoint, completeMissionCheckpoint } = bridgeOnlyChannels;
    return messages.on(requestMissionCheckpoint.channel, async (requestId) => {
      let saved = false;
      try {
        await callback();
        saved = true;
      } catch (error) {
        console.error('[app:checkpoint] failed', error);
      }
      messages.send(completeMissionCheckpoint.channel, [requestId, saved]);
    });
  }),
} as const;

export const windowAPI = {
  resize: request('window:resize', takesArguments<[w: number, h: number]>(number, number), answersWith<void>()),
} as const;
