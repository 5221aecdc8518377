/** Hears from Linux's login manager, through GLib's bus tool, that the computer goes to sleep or wakes. */
import { spawn } from 'node:child_process';
import { Socket } from 'node:net';
import { createInterface } from 'node:readline';

interface LogindWatch {
  /** False where the tool or the login manager is missing. */
  announces(): boolean;
  stop(): void;
}

// The first program lets the tool end with this process, however that dies.
const monitorCommand =
  'setpriv --pdeathsig TERM gdbus monitor --system --dest org.freedesktop.login1 --object-path /org/freedesktop/login1';

export const watchLogind = (listener: (event: 'suspend' | 'resume') => void): LogindWatch => {
  let announces = false;
  const [program = '', ...args] = monitorCommand.split(' ');
  const monitor = spawn(program, args, { stdio: ['ignore', 'pipe', 'ignore'], env: { ...process.env, LC_ALL: 'C' } });
  const fallSilent = (): void => {
    announces = false;
  };
  monitor.once('error', fallSilent).once('exit', fallSilent);
  const lines = createInterface({ input: monitor.stdout });
  lines.on('line', (line) => {
    if (line.startsWith('The name ')) announces = line.includes(' is owned by ');
    const sleep = /\.PrepareForSleep \((true|false),\)/.exec(line);
    if (sleep) listener(sleep[1] === 'true' ? 'suspend' : 'resume');
  });
  // Neither the tool nor its output keeps the program running.
  monitor.unref();
  if (monitor.stdout instanceof Socket) monitor.stdout.unref();
  return {
    announces: () => announces,
    stop: () => {
      lines.removeAllListeners('line');
      // When the tool is missing, Node.js would send the signal to a number of chance, 0 (this whole group) among them.
      if (monitor.pid) monitor.kill();
    },
  };
};
