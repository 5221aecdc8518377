import { configDefaults, defineConfig } from 'vitest/config';

const wholeProgram = 'e2e/**/*.test.ts';
const page = 'renderer/**/*.test.{ts,tsx}';

export default defineConfig({
  test: {
    silent: 'passed-only',
    // What a test file logs just before its end may get lost. That is no fault of the game's.
    onUnhandledError: ({ message }) => !message.includes('Closing rpc while "onUserConsoleLog" was pending'),
    // Long enough for a busy computer: a wait that succeeds costs nothing.
    testTimeout: 30_000,
    hookTimeout: 30_000,
    expect: { poll: { timeout: 10_000 } },
    projects: [
      // Loading modules once for many files takes half the time. So a test leaves no state in a module behind.
      {
        extends: true,
        test: {
          name: 'unit',
          isolate: false,
          setupFiles: ['tools/tidyTests.ts', 'tools/checkServerReplies.ts'],
          exclude: [...configDefaults.exclude, wholeProgram, page],
        },
      },
      // The page's stores are made when their module loads.
      { extends: true, test: { name: 'page', include: [page] } },
      { extends: true, test: { name: 'e2e', include: [wholeProgram], testTimeout: 120_000 } },
    ],
  },
});
