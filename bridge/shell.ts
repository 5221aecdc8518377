/** The program itself: version, reload, quit, server maintenance, checkpoints, window and updater. */
import { flag, number, text } from './checks.ts';
import { answers, carries, local, none, oneWay, push, request, sync, takes } from './table.ts';

/** Spoken by the bridge itself, without a member of their own. */
export const shellInnerChannels = {
  getVersion: sync('app:get-version-sync', none, answers<string>()),
  requestMissionCheckpoint: push('app:mission-checkpoint-request', carries<[requestId: string]>()),
  completeMissionCheckpoint: oneWay('app:mission-checkpoint-complete', takes<[requestId: string, saved?: boolean]>(text, flag)),
} as const;

export const appAPI = {
  retryMaintenanceSettlement: request('app:maintenance-retry', none, answers<void>()),
  getMaintenanceState: request('app:maintenance-state', none, answers<unknown>()),
  onMaintenanceState: push('app:maintenance-state', carries<[state: unknown]>()),
  reload: request('app:reload', none, answers<void>()),
  quit: request('app:quit', none, answers<void>()),
  getVersion: local((_messages, version) => () => version),
  clearUnusedImageCache: local((messages) => () => messages.send('desktop:release-memory', [])),
  onMissionCheckpointRequested: local(
    (messages) => (callback: () => void | Promise<void>) =>
      messages.on('app:mission-checkpoint-request', async (requestId) => {
        let saved = false;
        try {
          await callback();
          saved = true;
        } catch (error) {
          console.error('[app:checkpoint] failed', error);
        }
        messages.send('app:mission-checkpoint-complete', [requestId, saved]);
      }),
  ),
} as const;

export const windowAPI = {
  resize: request('window:resize', takes<[w: number, h: number]>(number, number), answers<void>()),
} as const;

export const updateAPI = {
  getState: request('update:get-state', none, answers<unknown>()),
  check: request('update:check', none, answers<unknown>()),
  download: request('update:download', none, answers<unknown>()),
  install: request('update:install', none, answers<unknown>()),
  onState: push('update:state', carries<[state: unknown]>()),
} as const;
