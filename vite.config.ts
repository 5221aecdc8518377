/** The page. Its bundle lies beside the main process's, which serves it. */
import { existsSync, mkdirSync, rmSync, symlinkSync } from 'node:fs';
import path from 'node:path';
import react from '@vitejs/plugin-react';
import { defineConfig, type Plugin } from 'vite';

const pictures = path.resolve('dist/pictures/images');

/** What the page loads by path. It is linked, as copying it would slow every build down. */
const linkAssets: Plugin = {
  name: 'link-assets',
  apply: 'build',
  closeBundle: () => {
    const link = (folder: string, name: string): void => {
      const place = path.resolve('dist/renderer', name);
      mkdirSync(path.dirname(place), { recursive: true });
      rmSync(place, { force: true });
      symlinkSync(folder, place, 'junction');
    };
    link(pictures, 'images');
    for (const name of ['data', 'sound/maintitle', 'sounds', 'videos']) {
      const folder = path.resolve('renderer', name);
      if (existsSync(folder)) link(folder, name);
    }
  },
};

export default defineConfig({
  root: 'renderer',
  publicDir: path.dirname(pictures),
  plugins: [react(), linkAssets],
  // The map's worker is a module.
  worker: { format: 'es' },
  build: {
    outDir: '../dist/renderer',
    emptyOutDir: true,
    copyPublicDir: false,
    target: 'chrome120',
    rolldownOptions: {
      output: {
        assetFileNames: ({ names }) => `${names[0]?.endsWith('.woff2') ? 'fonts' : 'assets'}/[name]-[hash][extname]`,
      },
    },
  },
});
