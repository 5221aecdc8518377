/** Bundles the main process, and the script that gives the page its bridge objects. */
import { build } from 'vite';

/** @type {import('vite').InlineConfig} */
const mainProcess = {
  build: {
    ssr: 'main/main.ts',
    target: 'node20',
    outDir: 'dist/main',
    rolldownOptions: { output: { entryFileNames: 'main.js' } },
  },
};

/** @type {import('vite').InlineConfig} */
const bridge = {
  build: {
    // The browser runs it as one classic script before the page's own.
    lib: { entry: 'bridge/page.ts', formats: ['iife'], name: 'wingloomBridge', fileName: () => 'bridge.js' },
    target: 'chrome120',
    outDir: 'dist/main',
  },
};

for (const config of [mainProcess, bridge]) {
  await build({ configFile: false, logLevel: 'warn', ...config, build: { ...config.build, emptyOutDir: false } });
}
