/** Lets the page reload, resize or quit the game. Tells the page when the server shuts down, and when to save the mission. */
import { absentOr, number, text, trueOrFalse } from '../rules/valueShapes.ts';
import {
  declareAnswerType,
  declareArguments,
  declareHandwrittenApiFunction,
  declarePayloadType,
  noArguments,
  oneWayChannel,
  pushChannel,
  requestChannel,
  synchronousChannel,
} from './channelDeclarations.ts';
import type { MaintenanceState } from './serverShutdownAndFlightPay.ts';

export const channelsHiddenFromPage = {
  getVersion: synchronousChannel('app:get-version-sync', noArguments, declareAnswerType<string>()),
  /** Asks the page to save its active mission. The main process waits a short time for `completeMissionCheckpoint`. */
  requestMissionCheckpoint: pushChannel('app:mission-checkpoint-request', declarePayloadType<[requestId: string]>()),
  completeMissionCheckpoint: oneWayChannel(
    'app:mission-checkpoint-complete',
    declareArguments<[requestId: string, saved?: boolean]>(text, absentOr(trueOrFalse)),
  ),
} as const;

export const appAPI = {
  retryMaintenanceSettlement: requestChannel('app:maintenance-retry', noArguments, declareAnswerType<void>()),
  getMaintenanceState: requestChannel('app:maintenance-state', noArguments, declareAnswerType<MaintenanceState>()),
  onMaintenanceState: pushChannel('app:maintenance-state', declarePayloadType<[state: MaintenanceState]>()),
  reload: requestChannel('app:reload', noArguments, declareAnswerType<void>()),
  quit: requestChannel('app:quit', noArguments, declareAnswerType<void>()),
  getVersion: declareHandwrittenApiFunction((_messages, version) => () => version),
  clearUnusedImageCache: declareHandwrittenApiFunction((messages) => () => messages.send('desktop:release-memory', [])),
  /** Called when the main process asks the page to save its mission. If the callback fails, the mission counts as not saved. */
  onMissionCheckpointRequested: declareHandwrittenApiFunction((messages) => (callback: () => void | Promise<void>) => {
    const { requestMissionCheckpoint, completeMissionCheckpoint } = channelsHiddenFromPage;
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
  resize: requestChannel('window:resize', declareArguments<[w: number, h: number]>(number, number), declareAnswerType<void>()),
} as const;
