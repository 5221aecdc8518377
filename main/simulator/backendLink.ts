/** Keeps a line to the simulator backend open: whenever it breaks, or nobody answers, it is tried again. */
import { WebSocket } from 'ws';
import type { Clock } from '../clock.ts';
import type { BackendPlace } from './backendPort.ts';

const reconnectAfterMs = 3000;
// Another program may have taken the port, and never answer.
const handshakeWithinMs = 3000;

interface BackendLink {
  readonly isOpen: boolean;
  connect(): void;
  /** For good, and without a further word. */
  destroy(): void;
  /** Lost when the line isn't open. */
  sendToBackend(message: object): void;
}

export interface BackendLinkOptions {
  readonly clock: Pick<Clock, 'after'>;
  /** Asked before each attempt. Null while there is nobody to connect to. */
  readonly findBackend: () => Promise<BackendPlace | null>;
  readonly onOpen: () => void;
  readonly onText: (text: string) => void;
  /** Also after each attempt that failed. */
  readonly onClose: () => void;
}

export const createBackendLink = ({ clock, findBackend, onOpen, onText, onClose }: BackendLinkOptions): BackendLink => {
  let ws: WebSocket | null = null;
  let cancelReconnect = (): void => undefined;
  let destroyed = false;
  const isOpen = () => ws?.readyState === WebSocket.OPEN;

  const tryAgain = () => {
    // First, whatever becomes of the news.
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
    // The close that follows does the work.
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
