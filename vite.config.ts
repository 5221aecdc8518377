/** Builds the page into `dist/renderer`, from where the main process serves it. */
import react from '@vitejs/plugin-react';
import { defineConfig } from 'vite';

export default defineConfig({
  root: 'renderer',
  // Only the development server uses this folder. In the built game, `main/shell/interfaceFileServer.ts` serves the pictures.
  publicDir: '../dist/pictures',
  plugins: [react()],
  // The map's web worker is an ES module.
  worker: { format: 'es' },
  css: {
    postcss: {
      plugins: [
        {
          postcssPlugin: 'fit-kanji',
          // The interface's usual typeface has no kanji. Those of the other one are larger, and would move the lines apart.
          Once: (css) => {
            css.walkAtRules('font-face', (face) => {
              if (face.source?.input.file?.includes('noto-sans-jp'))
                face.append('size-adjust: 93.75%; ascent-override: 95%; descent-override: 24%');
            });
          },
        },
      ],
    },
  },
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
