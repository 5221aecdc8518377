/** Connects the page with the main process, through the server that the page was loaded from. */
import type { PageConnection } from './mainProcessClient.ts';

const reopenAfterMs = 100;

export const connectToMainProcess = (): PageConnection => ({
  openLine: (line) => {
    const open = () => {
      const socket = new WebSocket(`ws://${location.host}/-/messages`);
      socket.onopen = () => line.opened((text) => socket.send(text));
      socket.onmessage = ({ data }) => line.received(data);
      socket.onclose = () => {
        line.lost();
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
