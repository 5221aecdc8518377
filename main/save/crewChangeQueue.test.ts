import { expect, test } from 'vitest';
import { createRequestContext } from '../accountAndSaveOfRequest.ts';
import { systemClock } from '../clock.ts';
import { createMissionCrewCoordinator } from './crewChangeQueue.ts';

test('tasks run one after another, in the order in which they were added, even if one fails', async () => {
  const coordinator = createMissionCrewCoordinator();
  const order: string[] = [];
  let answer = (): void => undefined;
  const reply = new Promise<void>((resolve) => {
    answer = resolve;
  });

  const server = coordinator.run(async () => {
    order.push('server begins');
    await reply;
    order.push('server ends');
    throw new Error('REFUSED');
  });
  const failing = coordinator.run(() => {
    order.push('failing');
    throw new Error('CREW_LOCKED');
  });
  const last = coordinator.run(() => {
    order.push('last');
    // This work waits its turn, too, instead of running in the middle of the work that adds it.
    coordinator.run(() => order.push('from within'));
    return order.push('last ends');
  });

  expect(order).toEqual(['server begins']);
  answer();
  await expect(server).rejects.toThrow('REFUSED');
  await expect(failing).rejects.toThrow('CREW_LOCKED');
  expect(await last).toBe(5);
  expect(order).toEqual(['server begins', 'server ends', 'failing', 'last', 'last ends', 'from within']);
});

test('a task that is added to an empty queue is finished before `run` returns', () => {
  const coordinator = createMissionCrewCoordinator();
  const done: number[] = [];
  coordinator.run(() => done.push(1));
  coordinator.run(() => done.push(2));
  expect(done).toEqual([1, 2]);
});

test('a task that is added after a new sign-in runs for the new account, even if a task for the earlier account is unfinished', async () => {
  const coordinator = createMissionCrewCoordinator();
  const requestContext = createRequestContext(() => 'account:7');
  const isCurrent = () => requestContext.isCurrent(requestContext.capture());
  let answer = (): void => undefined;
  const slow = requestContext.run(() => coordinator.run(() => new Promise<void>((resolve) => (answer = resolve))));
  const due = requestContext.run(() => new Promise((resolve) => systemClock.after(5, () => resolve(isCurrent()))));

  requestContext.invalidate();
  const next = requestContext.run(() => coordinator.run(isCurrent));
  answer();
  await slow;
  expect(await next).toBe(true);
  expect(await due).toBe(true);
});
