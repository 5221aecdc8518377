import { expect, test } from 'vitest';
import { cachedTileAddress, stadiaUpstreamUrl } from './tileAddress.ts';

test("the address of a map tile is converted into an address on the page's own origin, and back again", () => {
  const upstream = 'https://tiles.example/fonts/Noto%20Sans/0-255.pbf?v=1&w=%2F';
  const onPage = cachedTileAddress(upstream);

  expect(onPage).toBe('/-/stadia-tile/tiles.example/fonts/Noto%20Sans/0-255.pbf?v=1&w=%2F');
  expect(stadiaUpstreamUrl(new URL(onPage.replace('/-/stadia-tile/', 'stadia-tile://')))).toBe(upstream);
});
