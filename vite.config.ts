/** The page. Its bundle lies beside the main process's, which serves it. */
import { rmSync, symlinkSync } from 'node:fs';
import path from 'node:path';
import react from '@vitejs/plugin-react';
import { defineConfig, type Plugin } from 'vite';

const pictures = path.resolve('dist/pictures/images');

/** The page loads pictures by path. They are linked, as copying them would slow every build down. */
const linkPictures: Plugin = {
  name: 'link-pictures',
  apply: 'build',
  closeBundle: () => {
    const link = path.resolve('dist/renderer/images');
    rmSync(link, { force: true });
    symlinkSync(pictures, link, 'junction');
  },
};

export default defineConfig({
  root: 'renderer',
  publicDir: path.dirname(pictures),
  plugins: [react(), linkPictures],
  // The map's worker is a module.
  worker: { format: 'es' },
  build: { outDir: '../dist/renderer', emptyOutDir: true, copyPublicDir: false, target: 'chrome120' },
});
