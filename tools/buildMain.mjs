/** Bundles the main process, and the script that gives the page its bridge objects. */
import { build } from 'vite';

/** @type {import('vite').InlineConfig} */
const mainProcess = {
  build: {
    ssr: true,
    target: 'node24',
    outDir: 'dist/main',
    // The set-up looks for a browser with the program's own search.
    rolldownOptions: { input: ['main/main.ts', 'desktop/chromium/findBrowser.ts'], output: { entryFileNames: '[name].js' } },
  },
};

/** @type {import('vite').InlineConfig} */
const bridge = {
  build: {
    // The browser runs it as one classic script before the page's own.
    lib: { entry: 'bridge/page.ts', formats: ['iife'], name: 'wingloomBridge', fileName: () => 'bridge.js' },
    target: 'chrome120',
    outDir: 'dist/main',
    emptyOutDir: false,
  },
};

await build({ ...mainProcess, configFile: false, logLevel: 'warn' });
await build({ ...bridge, configFile: false, logLevel: 'warn' });
