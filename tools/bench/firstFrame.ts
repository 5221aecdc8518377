/** Measures how long the game takes to paint its first frame, compared with a browser window that shows only one word. */
import { spawn } from 'node:child_process';
import { appendFileSync } from 'node:fs';
import { createServer } from 'node:http';
import path from 'node:path';
import { findBrowser } from '../../desktop/chromium/findBrowser.ts';
import { listenLocally } from '../../desktop/system/listenLocally.ts';
import { createPlayer, type Player } from '../../e2e/player.ts';

/**
 * Starts a server to which each page reports when it painted its first frame. Asking the pages through a debugger would slow them
 * down.
 */
const listenToPages = async () => {
  let tell = (_paintedAt: number): void => undefined;
  const server = createServer(({ url }, response) => {
    response.end();
    tell(Number(url?.slice(1)));
  });
  const port = await listenLocally(server);
  return {
    /** Waits for a page to report its first frame. Returns when that was painted, in milliseconds since 1970. */
    nextFrame: () =>
      new Promise<number>((resolve) => {
        tell = resolve;
      }),
    script: `new PerformanceObserver((list) => {
      const [first] = list.getEntriesByName('first-contentful-paint');
      if (first) new Image().src = 'http://127.0.0.1:${port}/' + (performance.timeOrigin + first.startTime);
    }).observe({ type: 'paint', buffered: true });`,
    close: () => server.close(),
  };
};

type Pages = Awaited<ReturnType<typeof listenToPages>>;

const timeProgram = async (player: Player, pages: Pages): Promise<number> => {
  const frame = pages.nextFrame();
  const startedAt = Date.now();
  const run = player.run({ WL_DEVTOOLS: '' });
  const ended = run.exitCode.then((): never => {
    throw new Error(`The program ended without a frame:\n${run.log()}`);
  });
  const took = (await Promise.race([frame, ended])) - startedAt;
  run.kill('SIGTERM');
  await run.exitCode;
  return took;
};

const timeEmptyWindow = async ({ home }: Player, pages: Pages): Promise<number> => {
  const address = `data:text/html,empty<script>${encodeURIComponent(pages.script)}</script>`;
  const flags = ['--no-first-run', `--user-data-dir=${path.join(home, 'empty')}`, `--app=${address}`];
  // Without this flag, the browser wouldn't let a page from a `data:` address call a server on this computer.
  flags.push('--disable-features=LocalNetworkAccessChecks');
  if (process.getuid?.() === 0) flags.push('--no-sandbox');
  if (process.platform === 'linux' && !process.env.DISPLAY && !process.env.WAYLAND_DISPLAY) flags.push('--headless');
  const frame = pages.nextFrame();
  const startedAt = Date.now();
  const browser = spawn(findBrowser(), flags, { stdio: 'ignore' });
  const took = (await frame) - startedAt;
  const ended = new Promise((resolve) => browser.on('close', resolve));
  browser.kill();
  await ended;
  return took;
};

/**
 * Returns how many milliseconds each start took until the first frame. The game and the empty window take turns, so that a busy
 * computer slows both.
 */
export const timeFirstFrames = async (rounds = 7): Promise<{ readonly program: number[]; readonly empty: number[] }> => {
  const player = createPlayer();
  const pages = await listenToPages();
  try {
    appendFileSync(path.join(player.home, 'game', 'dist', 'main', 'bridge.js'), `;${pages.script}`);
    const program: number[] = [];
    const empty: number[] = [];
    // The first round fills the caches and doesn't count.
    for (let round = 0; round <= rounds; round += 1) {
      program.push(await timeProgram(player, pages));
      empty.push(await timeEmptyWindow(player, pages));
    }
    return { program: program.slice(1), empty: empty.slice(1) };
  } finally {
    pages.close();
    await player.leave();
  }
};
