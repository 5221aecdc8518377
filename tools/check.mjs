/** `npm run check`: the quick part of `npm test`. */
import { runChecks } from './checks.ts';

const { passed, failed } = await runChecks('unit');
console.log(`${passed} passed, ${failed} failed`);
process.exitCode = failed === 0 ? 0 : 1;
