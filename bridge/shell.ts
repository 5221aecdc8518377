/** Lets the page reload, resize or quit the game. Tells the page when the server shuts down, and when to save the mission. */
import { flag, number, optional, text } from './checks.ts';
import type { MaintenanceState } from './serverShutdown.ts';
import { answers, carries, local, none, oneWay, push, request, sync, takes } from './table.ts';

export const innerChannels = {
  getVersion: sync('app:get-version-sync', none, answers<string>()),
  /** Asks the page to save its active mission. The main process waits a short time for `completeMissionCheckpoint`. */
  requestMissionCheckpoint: push('app:mission-checkpoint-request', carries<[requestId: string]>()),
  completeMissionCheckpoint: oneWay(
    'app:mission-checkpoint-complete',
    takes<[requestId: string, saved?: boolean]>(text, optional(flag)),
  ),
} as const;

export const appAPI = {
  retryMaintenanceSettlement: request('app:maintenance-retry', none, answers<void>()),
  getMaintenanceState: request('app:maintenance-state', none, answers<MaintenanceState>()),
  onMaintenanceState: push('app:maintenance-state', carries<[state: MaintenanceState]>()),
  reload: request('app:reload', none, answers<void>()),
  quit: request('app:quit', none, answers<void>()),
  getVersion: local((_messages, version) => () => version),
  clearUnusedImageCache: local((messages) => () => messages.send('desktop:release-memory', [])),
  /** Called when the main process asks the page to save its mission. If the callback fails, the mission counts as not saved. */
  onMissionCheckpointRequested: local((messages) => (callback: () => void | Promise<void>) => {
    const { requestMissionCheckpoint, completeMissionCheckpoint } = innerChannels;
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
  resize: request('window:resize', takes<[w: number, h: number]>(number, number), answers<void>()),
} as const;
