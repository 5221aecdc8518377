/** The game server's event socket and the player's live position. */
import { anything } from './checks.ts';
import { carries, oneWay, push, takes } from './table.ts';

export const globalEventsAPI = {
  onGlobalEvent: push('global-events:event', carries<[event: unknown]>()),
  onConnectionState: push('global-events:connection-state', carries<[state: { connected: boolean; reconnected: boolean }]>()),
  onLiveFrame: push('global-events:live-frame', carries<[frame: unknown]>()),
  setLiveUsersEnabled: oneWay('global-events:set-live-users-enabled', takes<[enabled: unknown]>(anything)),
  setPlayerMissionActive: oneWay(
    'global-events:set-player-mission-active',
    takes<[active: unknown, route?: unknown, details?: unknown]>(anything, anything, anything),
  ),
} as const;
