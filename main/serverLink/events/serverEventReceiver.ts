/** Passes on what the game server reports without being asked, and shows the player's position on other players' maps. */
import type { PageCallHandlers } from '../../../bridge/pageApis.ts';
import type { FlightData } from '../../../rules/records/simulatorMessages.ts';
import type { SharedServices } from '../../services/sharedServices.ts';
import type { ServerEvent } from './eventSocketMessages.ts';
import { createLivePositionPublisher, type LivePositionPublisher } from './livePositionPublisher.ts';
import { createGlobalEventConnection, type ServerEventConnectionServices } from './serverEventConnection.ts';

interface ServerEventReceiverServices
  extends Pick<ServerEventConnectionServices, 'workerBase' | 'currentSaveToken' | 'getClientVersion' | 'clock'>,
    Pick<SharedServices, 'requestContext' | 'pushToWindow'> {
  readonly onMaintenance: (notice: unknown) => void;
  readonly receiveRewardMailPush: (payload: unknown) => void;
  /**
   * All five parts are strings, so the compiler won't notice if two of them are swapped.
   */
  readonly matchAircraftAtcType: (
    ...identity: [atcType: string, title: string, atcModel: string, liveryName: string, liveryFolder: string]
  ) => { readonly display_name: string };
}

/**
 * Nothing in here feeds telemetry to the publisher. Whoever holds this object has to pass the
 * samples to `livePositionPublisher` and report when they stop.
 */
export interface ServerEventReceiver {
  connectEvents(): void;
  disconnectEvents(): void;
  readonly livePositionPublisher: LivePositionPublisher;
  readonly handlers: Pick<PageCallHandlers, 'global-events:set-live-users-enabled' | 'global-events:set-player-mission-active'>;
}

/**
 * Ties the connection and the publisher together in both directions: positions leave through the
 * connection's `send`, and each change of connection state resets the publisher. No connection is
 * opened until `connectEvents` is called.
 */
export const createServerEventReceiver = (services: ServerEventReceiverServices): ServerEventReceiver => {
  const { requestContext, pushToWindow, matchAircraftAtcType, clock } = services;

  // Maintenance notices and reward mails go to their own services and don't reach the page. Every
  // other event is pushed to the window.
  const take = (event: ServerEvent): void => {
    if (event.type === 'server_maintenance_updated') services.onMaintenance(event.payload);
    else if (event.type === 'reward_mails_updated') services.receiveRewardMailPush(event.payload);
    else pushToWindow('global-events:event', { ...event, type: event.type });
  };

  const connection = createGlobalEventConnection({
    ...services,
    // The event is handled for the account that is signed in now, even if the connection was opened for an earlier account.
    onEvent: (event) => requestContext.run(() => take(event), requestContext.current()),
    onLiveFrame: (frame) => pushToWindow('global-events:live-frame', frame),
    onConnectionState: (state) => {
      // `livePositionPublisher` is declared further down. This works because the callback can't
      // run before the connection has been started, and by then the constant is set.
      livePositionPublisher.setConnectionActive(state.connected);
      pushToWindow('global-events:connection-state', state);
    },
  });
  const livePositionPublisher = createLivePositionPublisher({
    send: connection.send,
    resolveAircraftName: ({ atcType, title, atcModel, liveryName, liveryFolder }: FlightData) => {
      const { display_name } = matchAircraftAtcType(atcType, title, atcModel, liveryName, liveryFolder);
      // Takes the first name that isn't blank. With an empty `display_name` and the title '
      // Kestrel ', the result is 'Kestrel'; if all four are blank or missing, it is null and the
      // position isn't sent.
      return [display_name, title, atcType, atcModel].map((name) => name?.trim()).find(Boolean) ?? null;
    },
    clock,
  });

  return {
    connectEvents: connection.start,
    disconnectEvents: connection.stop,
    livePositionPublisher,
    handlers: {
      'global-events:set-live-users-enabled': (enabled) => {
        // Page calls are checked at run time; a value that isn't a boolean is ignored and the
        // setting stays.
        if (typeof enabled === 'boolean') connection.setLiveUsersEnabled(enabled);
      },
      'global-events:set-player-mission-active': (active, route, details) => {
        // Only `active` is checked here, since the publisher parses the route and the details
        // itself.
        if (typeof active === 'boolean') livePositionPublisher.setMissionActive(active, route, details);
      },
    },
  };
};
