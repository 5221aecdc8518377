import { availableParallelism } from 'node:os';
import { configDefaults, defineConfig } from 'vitest/config';
import { coresForTurn } from './tools/testSetup/browserTurns.ts';

const inBrowser = ['e2e/**/*.test.ts', 'desktop/chromium/*[wW]indow.test.ts', 'tools/packProgram.test.ts'];
const page = 'renderer/**/*.test.{ts,tsx}';

// Only what never comes takes so long: tests wait for what they want to see, however busy the computer is.
const patienceMs = 30_000;
const hangsAfterMs = 300_000;

export default defineConfig({
  test: {
    silent: 'passed-only',
    // What a test file logs just before its end may get lost. That is no fault of the game's.
    onUnhandledError: ({ message }) => !message.includes('Closing rpc while "onUserConsoleLog" was pending'),
    testTimeout: hangsAfterMs,
    hookTimeout: hangsAfterMs,
    expect: { poll: { timeout: patienceMs } },
    provide: { patienceMs },
    globalSetup: ['tools/testSetup/buildWorld.ts'],
    setupFiles: ['tools/testSetup/patience.ts', 'tools/testSetup/repeatChance.ts'],
    projects: [
      // Loading modules once for many files takes half the time. So a test leaves no state in a module behind.
      {
        extends: true,
        test: {
          name: 'unit',
          isolate: false,
          setupFiles: ['tools/testSetup/tidyTests.ts', 'tools/testSetup/checkServerReplies.ts'],
          exclude: [...configDefaults.exclude, ...inBrowser, page],
        },
      },
      // The page's stores are made when their module loads.
      { extends: true, test: { name: 'page', include: [page] } },
      // What opens a browser, after all others.
      {
        extends: true,
        test: {
          name: 'e2e',
          include: inBrowser,
          globalSetup: ['tools/testSetup/buildGame.ts', 'tools/testSetup/browserTurns.ts'],
          setupFiles: ['tools/testSetup/ownScreen.ts', 'tools/testSetup/awaitBrowserTurn.ts'],
          sequence: { groupOrder: 1 },
          // Each of a test's many steps gives up by itself. Together they may take long on a busy computer.
          testTimeout: 6 * hangsAfterMs,
          maxWorkers: Math.max(1, Math.floor(availableParallelism() / coresForTurn)),
        },
      },
    ],
  },
});
