/** `npm run check`: the quick part of `npm test`, and how much of the page's channels nobody has built yet. */
import { notBuiltChannels } from '../main/notBuilt.ts';
import { runChecks } from './checks.ts';

const { passed, failed } = await runChecks('unit');
console.log(`${notBuiltChannels.length} handlers still refuse with NOT_BUILT`);
console.log(`${passed} passed, ${failed} failed`);
process.exitCode = failed === 0 ? 0 : 1;
