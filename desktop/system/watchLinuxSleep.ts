/** Learns from Linux's login manager when the computer goes to sleep or wakes, through the program `gdbus`. */
import { spawn } from 'node:child_process';
import { Socket } from 'node:net';
import { createInterface } from 'node:readline';

interface LogindWatch {
  /** Whether this system announces sleep. False when `gdbus` or the login manager is missing. */
  announces(): boolean;
  stop(): void;
}

// `setpriv` ends `gdbus` together with this process, even when this process is killed.
const monitorCommand =
  'setpriv --pdeathsig TERM gdbus monitor --system --dest org.freedesktop.login1 --object-path /org/freedesktop/login1';

export const watchLinuxSleep = (listener: (event: 'suspend' | 'resume') => void): LogindWatch => {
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
  // Without these lines `gdbus` would keep the game from ending.
  monitor.unref();
  if (monitor.stdout instanceof Socket) monitor.stdout.unref();
  return {
    announces: () => announces,
    stop: () => {
      lines.removeAllListeners('line');
      // If the monitor couldn't start, it has no process id. Node.js would then send the signal to a random process, or to the
      // game and all that it has started.
      if (monitor.pid) monitor.kill();
    },
  };
};
