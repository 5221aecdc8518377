/** `npm run check`: the quick part of `npm test`. */
import { checkCodeAndRunTests } from './checkCodeAndRunTests.ts';

const { passed, failed } = await checkCodeAndRunTests('unit');
console.log(`${passed} passed, ${failed} failed`);
process.exitCode = failed === 0 ? 0 : 1;
