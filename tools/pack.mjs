/** `npm run pack [key.pem]`: packs the program for players, into `dist/packed/`. */
import { runBuildSteps } from './buildSteps.mjs';

if (await runBuildSteps('pack')) {
  const { packForThisSystemAndWindows } = await import('./packProgram.ts');
  try {
    packForThisSystemAndWindows(process.argv[2]);
  } catch (error) {
    console.error(error instanceof Error ? error.message : error);
    process.exitCode = 1;
  }
} else process.exitCode = 1;
