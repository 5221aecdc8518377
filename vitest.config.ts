import { availableParallelism } from 'node:os';
import { configDefaults, defineConfig } from 'vitest/config';
import { coresPerBrowserTest } from './tools/testSetup/browserTestQueue.ts';

const inBrowser = ['e2e/**/*.test.ts', 'desktop/chromium/window.test.ts', 'tools/packProgram.test.ts'];
const page = 'renderer/**/*.test.{ts,tsx}';

// How long a test waits for something before it fails. Even the busiest computer needs less time.
const patienceMs = 30_000;
const hangsAfterMs = 300_000;

export default defineConfig({
  test: {
    silent: 'passed-only',
    // If a test file logs something just before it ends, Vitest can report this error. It isn't a fault of the game.
    onUnhandledError: ({ message }) => !message.includes('Closing rpc while "onUserConsoleLog" was pending'),
    testTimeout: hangsAfterMs,
    hookTimeout: hangsAfterMs,
    expect: { poll: { timeout: patienceMs } },
    provide: { patienceMs },
    globalSetup: ['tools/testSetup/buildDatabases.ts'],
    setupFiles: ['tools/testSetup/longerWaits.ts', 'tools/testSetup/seedRandomNumbers.ts'],
    projects: [
      // Test files share loaded modules, which makes the tests twice as fast. So a test must leave no state behind in a module.
      {
        extends: true,
        test: {
          name: 'unit',
          isolate: false,
          setupFiles: ['tools/testSetup/restoreMocks.ts', 'tools/testSetup/checkServerReplies.ts'],
          exclude: [...configDefaults.exclude, ...inBrowser, page],
        },
      },
      // Each test file loads its modules again, because the page's stores are created when their modules load.
      { extends: true, test: { name: 'page', include: [page] } },
      // The tests that open a browser run after all others.
      {
        extends: true,
        test: {
          name: 'e2e',
          include: inBrowser,
          globalSetup: ['tools/testSetup/buildGame.ts', 'tools/testSetup/browserTestQueue.ts'],
          setupFiles: ['tools/testSetup/forceVirtualScreen.ts', 'tools/testSetup/awaitBrowserTurn.ts'],
          sequence: { groupOrder: 1 },
          // Each step of a browser test has its own timeout. On a busy computer, all steps together can take long.
          testTimeout: 6 * hangsAfterMs,
          maxWorkers: Math.max(1, Math.floor(availableParallelism() / coresPerBrowserTest)),
        },
      },
    ],
  },
});
