/** `npm run bench`: measures how much time, memory and processor time the game uses, and compares each result with its limit. */
import { setTimeout as wait } from 'node:timers/promises';
import { createPlayer, type Player } from '../../e2e/player.ts';
import { runBuildSteps } from '../buildSteps.mjs';
import { timeBoardOffers } from './boardOffers.ts';
import { timeFirstFrames } from './firstFrame.ts';
import { timeGameServer } from './gameServerResponseTimes.ts';
import { timeLongestTasks } from './longestTasks.ts';
import { measureMemory } from './memory.ts';
import { measureProcessorAtRest } from './processorAtRest.ts';
import { timeReferenceDatabases } from './referenceDatabases.ts';
import { timeSavedCompanyReads } from './savedCompanyReadTimes.ts';
import { timeSaveOpeningAndSealing } from './saveOpeningAndSealingTimes.ts';
import { timeTelemetry } from './telemetry.ts';

const median = (values: readonly number[]): number => [...values].sort((a, b) => a - b)[values.length >> 1] ?? Number.NaN;

const report = (what: string, value: number, aim: number, unit: string, detail = '') =>
  console.log(`${value <= aim ? 'holds ' : 'MISSED'} ${what}: ${value.toFixed(2)}${unit}, aim ${aim}${unit}${detail}`);

const benchStart = async () => {
  const { program, empty } = await timeFirstFrames();
  const [ours, theirs] = [median(program), median(empty)];
  const detail = ` (${ours.toFixed(0)} ms against ${theirs.toFixed(0)} ms)`;
  report('first frame, against an empty app window', ours / theirs, 1.5, ' times', detail);
};

/**
 * Runs in the page: measures how long calls to the main process take. Waits 500 ms first, until Playwright has disconnected,
 * because Playwright would slow the calls down.
 */
const measureCalls = () => {
  // The main process answers both calls immediately, so the result is only the time that the messages spend on their way.
  const calls = [
    () => window.simAPI.getCurrentStatus().catch(() => null),
    () => window.gameStateAPI.writeProgressSync('bench', '', 'no epoch'),
  ];
  setTimeout(async () => {
    const medians: number[] = [];
    for (const call of calls) {
      const times: number[] = [];
      for (let round = 0; round < 200; round += 1) {
        const startedAt = performance.now();
        await call();
        times.push(performance.now() - startedAt);
      }
      medians.push(times.sort((a, b) => a - b)[100] ?? Number.NaN);
    }
    sessionStorage.setItem('medians', JSON.stringify(medians));
  }, 500);
};

const benchBridge = async (player: Player) => {
  const { page } = await player.open();
  await page.evaluate(measureCalls);
  await page.context().browser()?.close();
  await wait(3000);
  const measured = await (await player.attach()).waitForFunction(() => sessionStorage.getItem('medians'));
  const [request, blockingCall] = JSON.parse((await measured.jsonValue()) ?? '[]');
  report('request over the bridge and back, median', request, 0.5, ' ms');
  report('synchronous call, median', blockingCall, 3, ' ms');
};

const benchReference = () => {
  const { boxes, lookUps, build } = timeReferenceDatabases();
  report('airports of the fullest 10 by 10 degrees, median', median(boxes), 5, ' ms');
  report('one airport by code, median', median(lookUps), 0.2, ' ms');
  report('building the world', build / 1000, 20, ' s');
};

const benchSave = () => {
  const { upgrade, open, seal, encrypt } = timeSaveOpeningAndSealing();
  report('opening and upgrading the save of a long career', median(upgrade), 150, ' ms');
  report('opening it again', median(open), 150, ' ms');
  report('whole state of the interface from it, median', median(timeSavedCompanyReads()), 20, ' ms');
  const [ours, theirs] = [median(seal), median(encrypt)];
  const detail = ` (${ours.toFixed(0)} ms against ${theirs.toFixed(0)} ms)`;
  report('sealing 50 MB, against encrypting and writing them once', ours / theirs, 1.5, ' times', detail);
};

const benchSandbox = async () => {
  const { states, changes } = await timeGameServer();
  report('whole state of a large company from the local server, median', median(states), 50, ' ms');
  report('one change of it, median', median(changes), 5, ' ms');
};

const benchTelemetry = async () => {
  const { received, lost, delays, share } = await timeTelemetry();
  report('samples of the simulator lost within a minute', lost, 0, '', ` (${received} arrived)`);
  report('a sample from the backend to the page, median', median(delays), 3, ' ms');
  report('what the samples take of one core in the main process', share * 100, 5, ' %');
};

if (!(await runBuildSteps())) process.exit(1);
benchSave();
benchReference();
await benchSandbox();
report('a full board of offers, median', median(timeBoardOffers()), 30, ' ms');
await benchStart();
const player = createPlayer();
try {
  await benchBridge(player);
} finally {
  await player.leave();
}
await benchTelemetry();
for (const [name, longest] of await timeLongestTasks()) report(`longest task of the page after “${name}”`, longest, 50, ' ms');
if (process.platform === 'linux') report('memory of the main process, game running', await measureMemory(), 150, ' MB');
console.log('The processor at rest takes half an hour ...');
for (const [where, { game, empty }] of Object.entries(await measureProcessorAtRest())) {
  const detail = ` (${(game * 100).toFixed(2)} % against ${(empty * 100).toFixed(2)} %)`;
  // The difference, because the quotient of such small numbers varies between 0.9 and 1.6 from one run to the next.
  report(`what the game takes of one core at rest, ${where}`, (game - empty) * 100, 0.2, ' % more', detail);
}
