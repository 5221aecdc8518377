/** Keeps a connection open over which the game server sends its events, and opens it again when it breaks. */
import WebSocket from 'ws';
import type { LiveFlightDetails, LiveFlightRoute, LiveServerFrame } from '../../../rules/records/messagesAboutOtherPlayers.ts';
import { errorText } from '../../errorText.ts';
import type { SharedServices } from '../../services/sharedServices.ts';
import { parseGlobalEvent, parseLiveServerFrame, type ServerEvent } from './eventSocketMessages.ts';

export type LiveClientFrame =
  | { readonly kind: 'live_users_subscription'; readonly enabled: boolean }
  | { readonly kind: 'player_live_end' }
  | {
      readonly kind: 'player_live_position';
      readonly latitude: number;
      readonly longitude: number;
      readonly altitude: number;
      readonly heading: number;
      readonly ground_speed: number;
      /** `aircraft_name`, `route` and `details` are only sent when they have changed. */
      readonly aircraft_name?: string;
      readonly route?: LiveFlightRoute | null;
      readonly details?: LiveFlightDetails | null;
    };

interface EventConnectionState {
  readonly connected: boolean;
  /** Whether there was a connection before this one. If so, events might have been missed in between. */
  readonly reconnected: boolean;
}

export interface ServerEventConnectionServices extends Pick<SharedServices, 'clock'> {
  /** The address of the game server. */
  readonly workerBase: string;
  readonly currentSaveToken: () => string | null;
  readonly getClientVersion: () => string;
  readonly onEvent: (event: ServerEvent) => void;
  readonly onLiveFrame: (frame: LiveServerFrame) => void;
  readonly onConnectionState: (state: EventConnectionState) => void;
  /** Returns a number from 0 to 1, which makes the pause before a reconnection up to a quarter longer. */
  readonly random?: () => number;
}

interface GlobalEventConnection {
  start(): void;
  stop(): void;
  /** Returns false when there is no open connection. The frame is dropped then. */
  send(frame: LiveClientFrame): boolean;
  /** Sets whether the server sends the flights of other players. The setting also holds for every later connection. */
  setLiveUsersEnabled(enabled: boolean): void;
}

const RECONNECT_INITIAL_MS = 1000;
const RECONNECT_MAX_MS = 30_000;
/** After a connection that has lasted at least this long, the pauses before the next attempts are short again. */
const RECONNECT_STABLE_MS = 30_000;
const HANDSHAKE_MS = 15_000;
/** The time between two pings. If a ping hasn't been answered when the next one is due, the connection counts as lost. */
const CALL_EVERY_MS = 30_000;
const LONGEST_FRAME_BYTES = 8 * 1024 * 1024;

const eventAddress = (workerBase: string): string => {
  const url = new URL('/v1/events', workerBase);
  url.protocol = url.protocol === 'https:' ? 'wss:' : 'ws:';
  return url.href;
};

export const createGlobalEventConnection = (services: ServerEventConnectionServices): GlobalEventConnection => {
  const { clock, random = Math.random } = services;
  let socket: WebSocket | null = null;
  let isRunning = false;
  let isConnected = false;
  let hasConnected = false;
  let liveUsersEnabled = false;
  let reconnectDelayMs = RECONNECT_INITIAL_MS;
  let stopReconnect: (() => void) | null = null;

  const send = (frame: LiveClientFrame): boolean => {
    if (!isRunning || socket?.readyState !== WebSocket.OPEN) return false;
    try {
      socket.send(JSON.stringify(frame));
      return true;
    } catch (error) {
      console.warn('[global-events] WebSocket send failed', errorText(error));
      socket.terminate();
      return false;
    }
  };

  const scheduleReconnect = (): void => {
    if (!isRunning || stopReconnect) return;
    stopReconnect = clock.after(reconnectDelayMs * (1 + random() * 0.25), () => {
      stopReconnect = null;
      connect();
    });
    reconnectDelayMs = Math.min(RECONNECT_MAX_MS, reconnectDelayMs * 2);
  };

  const reportLost = (): void => {
    if (!isConnected) return;
    isConnected = false;
    services.onConnectionState({ connected: false, reconnected: false });
  };

  /** Returns null when the socket can't be created. */
  const openSocket = (token: string): WebSocket | null => {
    try {
      const headers = { Authorization: `Bearer ${token}`, 'X-Client-Version': services.getClientVersion() };
      const limits = { handshakeTimeout: HANDSHAKE_MS, maxPayload: LONGEST_FRAME_BYTES };
      return new WebSocket(eventAddress(services.workerBase), { headers, ...limits });
    } catch (error) {
      console.warn('[global-events] WebSocket creation failed', errorText(error));
      return null;
    }
  };

  const connect = (): void => {
    const token = services.currentSaveToken();
    if (!isRunning || socket || !token) return;
    const own = openSocket(token);
    if (!own) {
      scheduleReconnect();
      return;
    }
    socket = own;
    let openedAt: number | null = null;
    let hasHeard = false;
    let isAnswering = true;
    let stopCalling = (): void => undefined;

    const call = (): void => {
      if (!isAnswering) {
        own.terminate();
        return;
      }
      isAnswering = false;
      own.ping();
      stopCalling = clock.after(CALL_EVERY_MS, call);
    };

    own.on('open', () => {
      if (socket !== own) return;
      const reconnected = hasConnected;
      hasConnected = true;
      isConnected = true;
      openedAt = clock.monotonicNow();
      stopCalling = clock.after(CALL_EVERY_MS, call);
      send({ kind: 'live_users_subscription', enabled: liveUsersEnabled });
      services.onConnectionState({ connected: true, reconnected });
    });
    own.on('pong', () => {
      isAnswering = true;
    });
    own.on('message', (data) => {
      if (socket !== own) return;
      const text = String(data);
      const event = parseGlobalEvent(text);
      const frame = event ? null : parseLiveServerFrame(text);
      if (event) services.onEvent(event);
      else if (frame) services.onLiveFrame(frame);
      else console.warn('[global-events] ignored malformed event frame');
      hasHeard ||= event !== null || frame !== null;
    });
    own.on('error', (error) => {
      if (socket !== own) return;
      console.warn('[global-events] WebSocket error', errorText(error));
      own.terminate();
    });
    own.on('close', () => {
      stopCalling();
      if (socket !== own) return;
      const isStable = hasHeard && openedAt !== null && clock.monotonicNow() - openedAt >= RECONNECT_STABLE_MS;
      if (isStable) reconnectDelayMs = RECONNECT_INITIAL_MS;
      socket = null;
      reportLost();
      scheduleReconnect();
    });
  };

  return {
    send,
    start: () => {
      if (isRunning) return;
      isRunning = true;
      connect();
    },
    stop: () => {
      isRunning = false;
      reconnectDelayMs = RECONNECT_INITIAL_MS;
      stopReconnect?.();
      stopReconnect = null;
      const own = socket;
      socket = null;
      reportLost();
      own?.close();
    },
    setLiveUsersEnabled: (enabled) => {
      liveUsersEnabled = enabled;
      send({ kind: 'live_users_subscription', enabled });
    },
  };
};
