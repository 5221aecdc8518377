/** The channels whose handlers are still to come. To build one, delete its name here and add the function. */
import type { Handlers } from '../bridge/objects.ts';

export const notBuiltChannels = [
  'aircraft-audit:record',
  'diagnostics:record-flight',
  'diagnostics:export',
  'aircraft:match-atc-type',
  'gamestate:save-active-mission',
  'auth:start-google-login',
  'auth:cancel-login',
  'auth:get-status',
  'auth:logout',
  'auth:mark-profile-synced',
  'auth:reconcile-account',
  'global-events:set-live-users-enabled',
  'global-events:set-player-mission-active',
  'cloudSave:trigger-upload',
  'cloudSave:check-status',
  'cloudSave:restore',
  'mapTiles:get-key',
  'app:maintenance-retry',
  'app:maintenance-state',
  'update:get-state',
  'update:check',
  'update:download',
  'update:install',
  'sim:get-current-status',
  'sim:get-current-flight-state',
  'sim:get-airport-facility',
  'sim:set-poll-rate',
] as const satisfies readonly (keyof Handlers)[];

type NotBuiltChannel = (typeof notBuiltChannels)[number];

export const createNotBuiltHandlers = (): Pick<Handlers, NotBuiltChannel> => {
  const refuse = (): never => {
    throw new Error('NOT_BUILT');
  };
  return Object.fromEntries(notBuiltChannels.map((channel) => [channel, refuse])) as Record<NotBuiltChannel, () => never>;
};
