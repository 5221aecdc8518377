import { expect, test, vi } from 'vitest';

test('a sound that has loaded only after the player has left the hangar isn’t played', async () => {
  const play = vi.fn(() => Promise.resolve());
  const devices: EventTarget[] = [];
  class Device extends EventTarget {
    readonly duration = 60;
    readonly play = play;
    readonly pause = () => undefined;
    constructor() {
      super();
      devices.push(this);
    }
  }
  vi.stubGlobal('Audio', Device);
  vi.stubGlobal('window', new EventTarget());
  const { startAmbience } = await import('./hangarSounds.ts');
  const visits = [startAmbience(), startAmbience()];
  visits[0]?.();
  for (const device of devices) device.dispatchEvent(new Event('loadedmetadata'));
  expect(play).toHaveBeenCalledTimes(1);
});
