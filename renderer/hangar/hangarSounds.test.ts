import { expect, test, vi } from 'vitest';

test('whoever leaves the hangar before its sound is there never hears it', async () => {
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
