/** `npm run pack [key.pem]`: makes what players get, in `dist/packed/`. */
import { setUp } from './steps.mjs';

if (await setUp('pack')) {
  const { register } = await import('tsx/esm/api');
  register();
  const { packForAll } = await import('./packProgram.ts');
  packForAll(process.argv[2]);
} else process.exitCode = 1;
