/**
 * Bundles the main process, and the script that creates `window.appAPI` and the other objects with which the page calls the main
 * process.
 */
import { build } from 'vite';

/** @type {import('vite').InlineConfig} */
const mainProcess = {
  build: {
    ssr: true,
    target: 'node24',
    outDir: 'dist/main',
    // `findBrowser.ts` also becomes a file of its own, because `tools/buildSteps.mjs` imports it.
    rolldownOptions: { input: ['main/main.ts', 'desktop/chromium/findBrowser.ts'], output: { entryFileNames: '[name].js' } },
  },
};

/** @type {import('vite').InlineConfig} */
const bridge = {
  build: {
    // The browser runs this script before the page's own ones, so it can't be a module.
    lib: { entry: 'bridge/scriptInjectedIntoPage.ts', formats: ['iife'], name: 'wingloomBridge', fileName: () => 'bridge.js' },
    target: 'chrome120',
    outDir: 'dist/main',
    emptyOutDir: false,
  },
};

await build({ ...mainProcess, configFile: false, logLevel: 'warn' });
await build({ ...bridge, configFile: false, logLevel: 'warn' });
