/** Runs with every test file: chance is the same in each run, also for the program and the game server. `SEED=3 npm test` draws others. */
import { beforeEach } from 'vitest';
import { createChance } from '../../gameServer/clock.ts';

process.env.SEED ??= '7';
const seed = Number(process.env.SEED);
const chance = createChance(seed);
Math.random = chance.next;

// Each test draws its own, whichever others run: two with the same draws would make the same ids.
const seedOf = (name: string): number => [...name].reduce((sum, letter) => Math.imul(sum, 31) + letter.charCodeAt(0), seed);

beforeEach(({ task, onTestFailed }) => {
  chance.seed(seedOf(task.name));
  onTestFailed(() => console.log(`Chance was drawn with SEED=${seed}`));
});
