/** Measures how busy the idle game keeps the processor and, to compare, the same browser with an almost empty page. */
import { spawn } from 'node:child_process';
import { mkdtempSync, readFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import WebSocket from 'ws';
import { browserFlags } from '../../desktop/chromium/browserFlags.ts';
import { computerFactsForBrowserStart } from '../../desktop/chromium/computerFactsForBrowserStart.ts';
import { findBrowser } from '../../desktop/chromium/findBrowser.ts';
import { removeFolder } from '../../desktop/system/removeFolder.ts';
import { startGameAndFoundCompany } from '../../e2e/startGameAndFoundCompany.ts';
import { startGameServer } from '../../gameServer/startGameServer.ts';

// The wait before measuring: it leaves out the browser's busy first minutes, because players keep the game open for hours.
const settleMs = 20 * 60_000;
// Long enough to be exact: an empty window uses 0.05 s of processor time each minute, which the system counts in steps of 0.01 s.
const measuredMs = 10 * 60_000;

/** The page with which the game is compared. It shows the time, as the game does, so that both draw one frame each minute. */
const clockPage = `<b id="time"></b><script>
  const show = () => {
    time.textContent = new Date().toISOString().slice(11, 16);
    setTimeout(show, 60_000 - (Date.now() % 60_000));
  };
  show();
</script>`;

interface Reply {
  readonly id: number;
  readonly result: { readonly processInfo: readonly { readonly cpuTime: number }[]; readonly windowId: number };
}

interface Target {
  readonly type: string;
  readonly webSocketDebuggerUrl: string;
}

/** Connects to the browser's debugging port without Playwright, which would make pages paint even when they are out of sight. */
const connect = async (address: string) => {
  const socket = new WebSocket(address);
  await new Promise((resolve) => socket.once('open', resolve));
  let last = 0;
  return (method: string, params: object = {}): Promise<Reply['result']> =>
    new Promise((resolve) => {
      last += 1;
      const id = last;
      const take = (text: WebSocket.RawData) => {
        const reply: Reply = JSON.parse(String(text));
        if (reply.id !== id) return;
        socket.off('message', take);
        resolve(reply.result);
      };
      socket.on('message', take);
      socket.send(JSON.stringify({ id, method, params }));
    });
};

const watchBrowser = async (profile: string) => {
  const [port, browserPath] = readFileSync(path.join(profile, 'DevToolsActivePort'), 'utf8').split('\n');
  const targets = (await (await fetch(`http://127.0.0.1:${port}/json`)).json()) as readonly Target[];
  const browser = await connect(`ws://127.0.0.1:${port}${browserPath}`);
  const page = await connect(targets.find(({ type }) => type === 'page')?.webSocketDebuggerUrl ?? '');
  await page('Emulation.setEmulatedMedia', { features: [{ name: 'prefers-reduced-motion', value: 'reduce' }] });
  return {
    /** Returns the processor time that all processes of the browser have used so far, in seconds. */
    readCpuTime: async () => {
      const { processInfo } = await browser('SystemInfo.getProcessInfo');
      return processInfo.reduce((sum, { cpuTime }) => sum + cpuTime, 0);
    },
    minimise: async () => {
      const { windowId } = await page('Browser.getWindowForTarget');
      await page('Browser.setWindowBounds', { windowId, bounds: { windowState: 'minimized' } });
    },
  };
};

interface Shares {
  /** How much of one processor core each window uses: 0.01 is 1 %. */
  readonly game: number;
  readonly empty: number;
}

/**
 * Measures the game's window and the empty one at the same time, so that a busy computer slows both. Animations and sounds are
 * off, because players turn them off while they use a simulator.
 */
const measureWindow = async (isMinimised: boolean): Promise<Shares> => {
  const folder = mkdtempSync(path.join(tmpdir(), 'bench-rest-'));
  const gameServer = await startGameServer({ folder: path.join(folder, 'world'), survivesPowerCut: false, autoSignIn: true });
  const captain = await startGameAndFoundCompany(gameServer, 'Bench Air');
  const profile = mkdtempSync(path.join(folder, 'empty-'));
  const headless = process.platform === 'linux' && !process.env.DISPLAY && !process.env.WAYLAND_DISPLAY;
  const look = { title: 'Empty', size: { width: 1366, height: 768 }, locale: 'en', headless, debuggingPort: true, serverPort: 9 };
  const flags = browserFlags(look, profile, computerFactsForBrowserStart).filter(
    (flag) => !/^--(remote-debugging-pipe|app=|window-position)/.test(flag),
  );
  const content = encodeURIComponent(isMinimised ? 'empty' : clockPage);
  const other = spawn(findBrowser(), [...flags, `--app=data:text/html,${content}`], { stdio: 'ignore' });
  try {
    await captain.page.evaluate(() =>
      localStorage.setItem('wl_settings', JSON.stringify({ language: 'en', musicVolume: 0, sfxVolume: 0 })),
    );
    // Once a browser has played a sound, it keeps a process for sounds running. The restart ends that process.
    const page = await captain.restart();
    await page.emulateMedia({ reducedMotion: 'reduce' });
    await page.evaluate(() => {
      sessionStorage.setItem('wl_continue', '1');
      // This mark is gone once the page has been loaded again. `waitForFunction` waits for that.
      document.documentElement.dataset.left = '';
      void window.appAPI.reload();
    });
    await page.waitForFunction(() => document.documentElement.dataset.left === undefined);
    await page.getByRole('button', { name: 'Contracts', exact: true }).waitFor();
    await page.context().browser()?.close();

    const browsers = await Promise.all([watchBrowser(captain.profile), watchBrowser(profile)]);
    if (isMinimised) for (const { minimise } of browsers) await minimise();
    await wait(settleMs);
    const read = () => Promise.all(browsers.map(({ readCpuTime }) => readCpuTime()));
    const before = await read();
    await wait(measuredMs);
    const [game = Number.NaN, empty = Number.NaN] = (await read()).map(
      (time, index) => ((time - (before[index] ?? 0)) * 1000) / measuredMs,
    );
    return { game, empty };
  } finally {
    const ended = new Promise((resolve) => other.on('close', resolve));
    other.kill();
    await ended;
    await captain.leave();
    await gameServer.close();
    await removeFolder(folder);
  }
};

export const measureProcessorAtRest = async (): Promise<Readonly<Record<string, Shares>>> => {
  const [seen, minimised] = await Promise.all([measureWindow(false), measureWindow(true)]);
  return { 'in sight, against a window with a clock': seen, 'minimised, against an empty window': minimised };
};
