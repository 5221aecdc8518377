import { expect, test } from 'vitest';
import { cachedTileAddress, stadiaUpstreamUrl } from './tileAddress.ts';

test('a tile address leads through the page and back to its server', () => {
  const upstream = 'https://tiles.example/fonts/Noto%20Sans/0-255.pbf?v=1&w=%2F';
  const onPage = cachedTileAddress(upstream);

  expect(onPage).toBe('/-/stadia-tile/tiles.example/fonts/Noto%20Sans/0-255.pbf?v=1&w=%2F');
  expect(stadiaUpstreamUrl(new URL(onPage.replace('/-/stadia-tile/', 'stadia-tile://')))).toBe(upstream);
});
