/**
 * Runs with every test file: random numbers are the same in each run, also in the program and the game server. `SEED=3 npm test`
 * gives other numbers.
 */
import { beforeEach } from 'vitest';
import { createRandomNumberGenerator } from '../../gameServer/clockAndRandomNumbers.ts';

process.env.SEED ??= '7';
const seed = Number(process.env.SEED);
const chance = createRandomNumberGenerator(seed);
Math.random = chance.next;

// Each test has a seed of its own, so its random numbers don't depend on the tests before it. With the same seed, two tests would
// create the same ids.
const seedOf = (name: string): number => [...name].reduce((sum, letter) => Math.imul(sum, 31) + letter.charCodeAt(0), seed);

beforeEach(({ task, onTestFailed }) => {
  chance.seed(seedOf(task.name));
  onTestFailed(() => console.log(`Chance was drawn with SEED=${seed}`));
});
