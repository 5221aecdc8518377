/** Keeps a line to the simulator backend open: whenever it breaks, or nobody answers, it is tried again. */
import { WebSocket } from 'ws';
import type { Clock } from '../clock.ts';
import { getBackendPort } from './backendPort.ts';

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

interface BackendLinkOptions {
  readonly clock: Pick<Clock, 'after'>;
  readonly onOpen: () => void;
  readonly onText: (text: string) => void;
  /** Also after each attempt that failed. */
  readonly onClose: () => void;
}

export const createBackendLink = ({ clock, onOpen, onText, onClose }: BackendLinkOptions): BackendLink => {
  let ws: WebSocket | null = null;
  let cancelReconnect = (): void => undefined;
  const isOpen = () => ws?.readyState === WebSocket.OPEN;

  const connect = () => {
    ws = new WebSocket(`ws://127.0.0.1:${getBackendPort()}`, {
      handshakeTimeout: handshakeWithinMs,
      perMessageDeflate: false,
    });
    ws.on('open', onOpen);
    ws.on('message', (data) => onText(String(data)));
    ws.on('close', () => {
      // First, whatever becomes of the news.
      cancelReconnect = clock.after(reconnectAfterMs, connect);
      onClose();
    });
    // The close that follows does the work.
    ws.on('error', () => undefined);
  };

  return {
    get isOpen() {
      return isOpen();
    },
    connect,
    destroy: () => {
      cancelReconnect();
      ws?.removeAllListeners().on('error', () => undefined);
      ws?.terminate();
    },
    sendToBackend: (message) => {
      if (isOpen()) ws?.send(JSON.stringify(message));
    },
  };
};
