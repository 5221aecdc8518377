/** Keeps a WebSocket to the simulator backend open. After a lost connection or a failed attempt, it connects again. */
import { WebSocket } from 'ws';
import type { Clock } from '../clock.ts';
import type { BackendAddress } from './backendPort.ts';

const reconnectAfterMs = 3000;
// An attempt to connect ends after this time. Otherwise it would never end if another program held the port and didn't answer.
const handshakeWithinMs = 3000;

interface BackendLink {
  readonly isOpen: boolean;
  connect(): void;
  /** Closes the connection for good, without calling `onClose`. */
  destroy(): void;
  /** Sends the message. It is lost when the connection isn't open. */
  sendToBackend(message: object): void;
}

export interface BackendLinkOptions {
  readonly clock: Pick<Clock, 'after'>;
  /** Called before each attempt to connect. Returns null while there is no backend to connect to. */
  readonly findBackend: () => Promise<BackendAddress | null>;
  readonly onOpen: () => void;
  readonly onText: (text: string) => void;
  /** Called when the connection ends, and after each attempt that failed. */
  readonly onClose: () => void;
}

export const createBackendLink = ({ clock, findBackend, onOpen, onText, onClose }: BackendLinkOptions): BackendLink => {
  let ws: WebSocket | null = null;
  let cancelReconnect = (): void => undefined;
  let destroyed = false;
  const isOpen = () => ws?.readyState === WebSocket.OPEN;

  const tryAgain = () => {
    // The next attempt is planned first, so that it comes even if `onClose` throws.
    cancelReconnect = clock.after(reconnectAfterMs, connect);
    onClose();
  };

  const connect = async () => {
    const place = await findBackend();
    if (destroyed) return;
    if (!place) return tryAgain();
    ws = new WebSocket(`ws://127.0.0.1:${place.port}`, {
      handshakeTimeout: handshakeWithinMs,
      perMessageDeflate: false,
      ...(place.key && { headers: { authorization: place.key } }),
    });
    ws.on('open', onOpen);
    ws.on('message', (data) => onText(String(data)));
    ws.on('close', tryAgain);
    // Without this listener, an error would count as uncaught. Each error is followed by a `close` event, which calls `tryAgain`.
    ws.on('error', () => undefined);
  };

  return {
    get isOpen() {
      return isOpen();
    },
    connect,
    destroy: () => {
      destroyed = true;
      cancelReconnect();
      ws?.removeAllListeners().on('error', () => undefined);
      ws?.terminate();
    },
    sendToBackend: (message) => {
      if (isOpen()) ws?.send(JSON.stringify(message));
    },
  };
};
