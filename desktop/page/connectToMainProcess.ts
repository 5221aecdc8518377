/** Connects the page with the main process, through the server that the page was loaded from. */
import type { PageConnection } from './mainProcessClient.ts';

const reopenAfterMs = 100;

export const connectToMainProcess = (): PageConnection => ({
  openLine: (listener) => {
    const open = () => {
      const socket = new WebSocket(`ws://${location.host}/-/messages`);
      socket.onopen = () => listener.opened((text) => socket.send(text));
      socket.onmessage = ({ data }) => listener.received(data);
      socket.onclose = () => {
        listener.lost();
        setTimeout(open, reopenAfterMs);
      };
    };
    open();
  },
  call: (body) => {
    const request = new XMLHttpRequest();
    request.open('POST', '/-/sync', false);
    request.send(body);
    if (request.status !== 200) throw new Error(`MAIN_PROCESS_REFUSED:${request.status}`);
    return request.responseText;
  },
});
