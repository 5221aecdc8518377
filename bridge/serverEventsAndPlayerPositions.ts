/**
 * Tells the page of the game server's events and of other players' positions, and lets other players see the player's own
 * position.
 */
import type { LiveFlightDetails, LiveFlightRoute, LiveServerFrame } from '../rules/records/messagesAboutOtherPlayers.ts';
import { anything } from '../rules/valueShapes.ts';
import {
  declareArguments,
  declarePayloadType,
  oneWayChannel,
  pushChannel,
  type UncheckedArgument,
} from './channelDeclarations.ts';

export interface GlobalEvent {
  readonly schema_version: 1;
  readonly event_id: string;
  readonly occurred_at: string;
  readonly type: GlobalEventType;
  /** The content, whose form depends on `type`. */
  readonly payload: unknown;
}

export type GlobalEventType =
  | 'competitive_contract_claimed'
  | 'competitive_contract_released'
  | 'competitive_batch_created'
  | 'competitive_contract_reward_boosted'
  | 'competitive_contract_started'
  | 'competitive_contract_settled'
  | 'competitive_contract_deadline_reconciled'
  | 'rare_aircraft_acquired'
  | 'rare_employee_recruited'
  | 'world_event_started'
  | 'world_event_updated'
  | 'world_event_ended';

export const globalEventsAPI = {
  onGlobalEvent: pushChannel('global-events:event', declarePayloadType<[event: GlobalEvent]>()),
  onConnectionState: pushChannel(
    'global-events:connection-state',
    declarePayloadType<[state: { connected: boolean; reconnected: boolean }]>(),
  ),
  onLiveFrame: pushChannel('global-events:live-frame', declarePayloadType<[frame: LiveServerFrame]>()),
  setLiveUsersEnabled: oneWayChannel(
    'global-events:set-live-users-enabled',
    declareArguments<[enabled: UncheckedArgument<boolean>]>(anything),
  ),
  /** While `active` is true, other players see the player's position. */
  setPlayerMissionActive: oneWayChannel(
    'global-events:set-player-mission-active',
    declareArguments<
      [
        active: UncheckedArgument<boolean>,
        route?: UncheckedArgument<LiveFlightRoute | null>,
        details?: UncheckedArgument<LiveFlightDetails | null>,
      ]
    >(anything, anything, anything),
  ),
} as const;
