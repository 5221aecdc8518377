/*
 * Checks that calls and pushes between a page and `createPageMessenger` arrive once, in order and
 * with their values intact, while the connection opens late, breaks, closes or carries malformed
 * text. Most tests join a messenger to a simulated page, then compare what one side sent with what
 * the other side's handler or listeners recorded. With the unstable connection, the test itself
 * decides when the line opens and breaks and when texts are delivered. With the in-memory one, it
 * awaits `settled` before looking at pushes or logged errors.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { createRandomNumberGenerator } from '../gameServer/clockAndRandomNumbers.ts';
import { createPageMessenger, type IncomingPageCall } from './pageMessenger.ts';
import { connectPageInMemory } from './simulated/connectPageInMemory.ts';
import { createSimulatedUnstablePageConnection } from './simulated/simulatedUnstablePageConnection.ts';

// Without this, the silenced `console` of one test would also hide output in the next ones.
afterEach(() => {
  vi.restoreAllMocks();
});

/**
 * `setImmediate` fires only after the promise callbacks that are already queued, so handlers and
 * answers based on promises have run by then.
 */
const settled = () => new Promise((resolve) => setImmediate(resolve));

test("a synchronous read returns a large value that the page has just written, even if the connection isn't open yet", () => {
  let stored = '';
  const link = createPageMessenger(({ channel, args }) => {
    if (channel === 'write') stored = String(args[0]);
    return stored.length;
  });
  const { messages, open } = createSimulatedUnstablePageConnection(link, () => 0.5);

  // No line is open yet, so this write can reach the handler only together with the blocking read
  // below. The length 200,000 proves that it was handled before the read.
  messages.request('write', ['a'.repeat(200_000)]);
  expect(messages.sync('read', [])).toBe(200_000);
  open();
  // The length differs from the first write, so a read that overtook this one would return
  // 200,000.
  messages.send('write', ['b'.repeat(300_000)]);
  expect(messages.sync('read', [])).toBe(300_000);
});

test('each message is handled once and in order, even if the connection opens late and breaks at random', async () => {
  for (let seed = 1; seed <= 500; seed += 1) {
    // All chance in a run comes from its seed. The seed is named in the assertions below, so that
    // a failing run can be repeated.
    const random = createRandomNumberGenerator(seed).next;
    const sent: number[] = [];
    const handled: unknown[] = [];
    const pushed: number[] = [];
    const heard: unknown[] = [];
    const asked: number[] = [];
    const answers: Promise<unknown>[] = [];
    const link = createPageMessenger(({ kind, args }) => {
      handled.push(args[0]);
      // A blocking call needs its value at once, so only the other kinds are sometimes answered
      // with a promise. Answers can therefore become ready in another order than their requests.
      return kind === 'sync' || random() < 0.5 ? args[0] : Promise.resolve(args[0]);
    });
    const { messages, open, breakLine, deliver } = createSimulatedUnstablePageConnection(link, random);
    messages.on('news', (news) => heard.push(news));

    // `push` returns the new length, so minus 1 gives the number just added: the first call adds 0
    // and returns 0. All three kinds of call draw from this one sequence.
    const next = () => sent.push(sent.length) - 1;
    const steps = [
      () => {
        asked.push(next());
        answers.push(messages.request('ask', asked.slice(-1)));
      },
      () => messages.send('tell', [next()]),
      () => link.push('news', [pushed.push(pushed.length) - 1]),
      () => random() < 0.3 && expect(messages.sync('block', [next()])).toBe(sent.length - 1),
      () => random() < 0.3 && breakLine(),
      () => random() < 0.5 && open(),
      deliver,
      deliver,
      deliver,
    ];
    // The page makes contact before the first push can happen, because `heard` must later equal
    // `pushed` from its very first entry.
    expect(messages.sync('first', [next()])).toBe(0);
    for (let step = 0; step < 150; step += 1) {
      steps[Math.floor(random() * steps.length)]?.();
      // Gives promised answers a chance to be posted between two steps. Without a pause, they
      // would all wait until the 150 steps are over.
      if (random() < 0.3) await undefined;
    }
    open();
    // Delivering can start handlers whose answers are ready only later. The loop therefore ends
    // only when nothing is left to deliver even after `settled`.
    while (deliver() || (await settled().then(deliver)));

    // One comparison finds lost, repeated and reordered messages, across requests, one-way
    // messages and blocking calls alike.
    expect(handled, `seed ${seed}`).toEqual(sent);
    expect(heard, `seed ${seed}`).toEqual(pushed);
    // `Promise.all` keeps the order of the requests, so an answer given to the wrong request would
    // show here.
    expect(await Promise.all(answers), `seed ${seed}`).toEqual(asked);
  }
});

test("a call from the page fails when its handler fails, or when a value can't be turned into JSON", async () => {
  const circular: Record<string, unknown> = {};
  circular.self = circular;
  const outcomes: Record<string, () => unknown> = {
    throws: () => {
      throw new Error('CREW_LOCKED');
    },
    rejects: () => Promise.reject(new Error('CREW_LOCKED')),
    circular: () => circular,
    nothing: () => undefined,
    null: () => null,
  };
  const page = connectPageInMemory(createPageMessenger(({ channel }) => outcomes[channel]?.()));

  await expect(page.request('throws', [])).rejects.toThrow('CREW_LOCKED');
  await expect(page.request('rejects', [])).rejects.toThrow('CREW_LOCKED');
  await expect(page.request('circular', [])).rejects.toThrow('circular');
  // Here the argument is circular and not the answer, so the request fails although its handler
  // would succeed.
  await expect(page.request('nothing', [circular])).rejects.toThrow('circular');
  // JSON has no undefined, so an answer of undefined must stay distinct from the null tested next.
  await expect(page.request('nothing', [])).resolves.toBeUndefined();
  await expect(page.request('null', [])).resolves.toBeNull();
  expect(() => page.sync('throws', [])).toThrow('CREW_LOCKED');
  expect(() => page.sync('circular', [])).toThrow('circular');
  expect(page.sync('null', [])).toBeNull();
});

test('if the handler of a one-way message fails, the error is only logged', async () => {
  const log = vi.spyOn(console, 'error').mockReturnValue();
  const page = connectPageInMemory(createPageMessenger(() => Promise.reject(new Error('BROKEN'))));
  page.send('tell', []);
  await settled();
  expect(log).toHaveBeenCalledExactlyOnceWith('tell failed:', new Error('BROKEN'));
});

test('undefined arguments arrive as undefined and null as null, in both directions', async () => {
  // Undefined stands at places 1 and 4. The last place matters too, since a list cut short there
  // would have four arguments and not five.
  const args = ['EDDF', undefined, null, { count: 0, list: [null] }, undefined];
  const calls: IncomingPageCall[] = [];
  const link = createPageMessenger((call) => calls.push(call));
  const page = connectPageInMemory(link);
  const heard = vi.fn();
  page.on('news', heard);

  await page.request('a', args);
  page.sync('b', args);
  link.push('news', args);
  await settled();
  expect(calls).toStrictEqual([
    { kind: 'request', channel: 'a', args },
    { kind: 'sync', channel: 'b', args },
  ]);
  expect(heard).toHaveBeenCalledExactlyOnceWith(...args);
});

test('a listener that was added twice is called twice for each message, and only once after one removal', async () => {
  const log = vi.spyOn(console, 'error').mockReturnValue();
  const link = createPageMessenger(() => undefined);
  const page = connectPageInMemory(link);
  const heard = vi.fn();
  const push = async (news: string) => {
    link.push('news', [news]);
    await settled();
    // `splice(0)` also empties the record, so each push reports its own calls only. `flat` turns
    // [['two'], ['two']] into ['two', 'two'].
    return heard.mock.calls.splice(0).flat();
  };

  await settled();
  expect(await push('before anybody listens')).toEqual([]);
  const removeFirst = page.on('news', heard);
  // Stands between the two equal listeners, so the second 'two' proves that an error doesn't stop
  // the listeners after it.
  page.on('news', () => {
    throw new Error('a listener that fails');
  });
  const removeSecond = page.on('news', heard);
  expect(await push('two')).toEqual(['two', 'two']);
  expect(log).toHaveBeenCalledOnce();
  removeFirst();
  // Repeating a removal must not take away the other subscription of the same function.
  removeFirst();
  expect(await push('one')).toEqual(['one']);
  removeSecond();
  expect(await push('none')).toEqual([]);
});

test('after a reload, late messages from the old page are still handled, but the old page gets no more messages', async () => {
  const handled: unknown[] = [];
  let answerOld = (_answer: string): void => undefined;
  const link = createPageMessenger(({ channel, args }) => {
    handled.push(args[0]);
    return channel === 'slow' ? new Promise<string>((resolve) => (answerOld = resolve)) : undefined;
  });
  const old = createSimulatedUnstablePageConnection(link, () => 0.5);
  const heardByOld = vi.fn();
  old.messages.on('news', heardByOld);
  old.open();
  old.messages.request('slow', [1]).then(heardByOld);
  old.messages.send('tell', [2]);
  // Brings 1 and 2 to the handler now. Message 3 is sent afterwards and is handled only once the
  // old line delivers it, after the new page's 4.
  old.messages.flush();
  old.messages.send('tell', [3]);

  const page = connectPageInMemory(link);
  const heard = vi.fn();
  page.on('news', heard);
  page.sync('first', [4]);
  answerOld('too late');
  link.push('news', ['for the new page']);
  while (old.deliver()) await settled();

  expect(handled).toEqual([1, 2, 4, 3]);
  expect(heard).toHaveBeenCalledExactlyOnceWith('for the new page');
  // `heardByOld` listens both for news and for the answer to 'slow', so this covers the two ways a
  // text could reach the old page.
  expect(heardByOld).not.toHaveBeenCalled();
});

test('a malformed message is dropped and logged, and the next valid message is handled', () => {
  const log = vi.spyOn(console, 'warn').mockReturnValue();
  const handled = vi.fn();
  const link = createPageMessenger(handled);
  let hear = (_text: string): void => undefined;
  link.attachLine({
    send: () => undefined,
    close: () => undefined,
    onClose: () => undefined,
    onText: (listener) => (hear = listener),
  });

  const opening = '{"page":"p","got":0,"messages":[]}';
  const nonsense = [
    '',
    '{',
    'null',
    '[]',
    '[1,"sync","a",[]]',
    '[1,"request",2,[]]',
    '[1,"request","a",{}]',
    '[1,"request","a",[],3]',
  ];
  // The first two texts are well formed, but they come before the opening batch that says which
  // page is speaking, so they are dropped as well.
  for (const text of ['[1,"request","a",[]]', '7', '{"page":"p"}', '{"page":"p","got":0,"messages":[7]}']) hear(text);
  hear(opening);
  // A second opening on the same line counts as malformed, too.
  for (const text of [...nonsense, opening]) hear(text);
  for (const body of ['', '{"page":"p","got":0,"messages":[],"call":[1,"a"]}']) {
    expect(link.answerSync(body)).toContain('MESSAGE_MALFORMED');
  }
  expect(log).toHaveBeenCalledTimes(4 + nonsense.length + 1 + 2);
  expect(handled).not.toHaveBeenCalled();
  // Number 1 is still accepted, so none of the dropped texts has used it up.
  hear('[1,"oneWay","a",[]]');
  expect(handled).toHaveBeenCalledOnce();
});

test('once the connection to the page is closed, messages are neither handled nor sent', async () => {
  const handled = vi.fn();
  const link = createPageMessenger(handled);
  const page = connectPageInMemory(link);
  const heard = vi.fn();
  page.on('news', heard);
  await settled();
  link.push('news', []);
  link.close();
  page.send('tell', []);
  link.push('news', []);
  await settled();
  expect(() => page.sync('block', [])).toThrow('WINDOW_CLOSED');
  expect(handled).not.toHaveBeenCalled();
  // Only the push before `close` is heard.
  expect(heard).toHaveBeenCalledOnce();
});

test('messages that the receiver has confirmed are neither kept in memory nor sent again', () => {
  const link = createPageMessenger(() => undefined);
  const { messages, open, breakLine, deliver, traffic } = createSimulatedUnstablePageConnection(link, () => 0.5);
  const arrive = () => {
    while (deliver());
  };
  const heard = vi.fn();
  messages.on('news', heard);
  open();
  arrive();
  for (let sample = 0; sample < 10_000; sample += 1) {
    messages.send('tell', ['x'.repeat(500)]);
    link.push('news', ['x'.repeat(500)]);
    arrive();
  }

  const measure = (action: () => void) => {
    const before = traffic.characters;
    action();
    return traffic.characters - before;
  };
  const afterLoss = measure(() => {
    breakLine();
    arrive();
    link.push('news', ['while the line was lost']);
    open();
    arrive();
  });
  // The 10,000 samples and the one pushed during the loss: nothing is missing and nothing is heard
  // twice.
  expect(heard).toHaveBeenCalledTimes(10_001);
  // About 5,000,000 characters went each way before. Fewer than 32,768 may await confirmation at
  // either end, so even both remainders together stay below this limit.
  expect(afterLoss).toBeLessThan(100_000);

  messages.send('tell', ['x'.repeat(20_000)]);
  // Carries the 20,000 characters along, and its reply confirms them. The next call must therefore
  // be short.
  messages.sync('block', []);
  expect(measure(() => messages.sync('block', []))).toBeLessThan(200);
});
