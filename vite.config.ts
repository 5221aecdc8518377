/** The page. Its bundle lies beside the main process's, which serves it. */
import react from '@vitejs/plugin-react';
import { defineConfig } from 'vite';

export default defineConfig({
  root: 'renderer',
  // For the development server. For the built page see `main/shell/interfaceFiles.ts`.
  publicDir: '../dist/pictures',
  plugins: [react()],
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
