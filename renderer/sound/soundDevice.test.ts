import { afterEach, expect, test, vi } from 'vitest';
import { openSoundDevice } from './soundDevice.ts';

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test('the audio device stays active from the first sound until some time after the last one', async () => {
  vi.useFakeTimers();
  const made: { state: string }[] = [];
  vi.stubGlobal(
    'AudioContext',
    class {
      state = 'suspended';
      resume = async () => this.turn('running');
      suspend = async () => this.turn('suspended');
      constructor() {
        made.push(this);
      }
      turn(state: string) {
        this.state = state;
      }
    },
  );
  const first = openSoundDevice();
  const second = openSoundDevice();
  const closeTwice = () => {
    first.close();
    first.close();
  };
  const states = [() => undefined, closeTwice, () => second.close(), () => openSoundDevice().close()].map((happen) => {
    happen();
    const { state } = made[0] ?? {};
    vi.advanceTimersByTime(60_000);
    return [state, made[0]?.state];
  });
  expect(states).toEqual([
    ['running', 'running'],
    ['running', 'running'],
    ['running', 'suspended'],
    ['running', 'suspended'],
  ]);
  expect(made).toHaveLength(1);
});
