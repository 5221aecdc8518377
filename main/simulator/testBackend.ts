/** For tests: a simulator backend that sends only what the test tells it to, and that the game finds through the port file. */
import { once } from 'node:events';
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { onTestFinished, vi } from 'vitest';
import { type WebSocket, WebSocketServer } from 'ws';

/** Makes the game look for the port file in an empty folder, so that it finds no real simulator. Returns the file's path. */
export const replacePortFile = (content?: string): string => {
  const folder = mkdtempSync(path.join(tmpdir(), 'port-file-'));
  for (const name of ['TMPDIR', 'TMP', 'TEMP']) vi.stubEnv(name, folder);
  const file = path.join(folder, 'wingloom.port');
  if (content !== undefined) writeFileSync(file, content);
  onTestFinished(() => {
    vi.unstubAllEnvs();
    rmSync(folder, { recursive: true });
  });
  return file;
};

export const startTestBackend = async () => {
  const server = new WebSocketServer({ host: '127.0.0.1', port: 0 });
  await once(server, 'listening');
  const { port } = server.address() as { port: number };
  writeFileSync(path.join(tmpdir(), 'wingloom.port'), `${port}\n`);
  const heard: unknown[] = [];
  const lines: WebSocket[] = [];
  server.on('connection', (line) => {
    lines.push(line);
    line.on('message', (data) => heard.push(JSON.parse(String(data))));
  });
  const end = () => {
    for (const line of lines) line.terminate();
    server.close();
  };
  onTestFinished(end);
  return {
    /** The messages that the backend has received, in order. */
    heard,
    /** Sends each message: strings as they are, everything else as JSON. */
    say: (...messages: readonly unknown[]) => {
      for (const message of messages) lines.at(-1)?.send(typeof message === 'string' ? message : JSON.stringify(message));
    },
    end,
  };
};
