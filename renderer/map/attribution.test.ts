import { expect, test } from 'vitest';
import { safeAttribution } from './attribution.ts';

test.each([
  [
    '<a class="x" href="https://maps.example/?a=1&amp;b" onclick="buy()">&copy; Maps</a> Data: Us',
    '<button type="button" data-address="https://maps.example/?a=1&amp;b">&copy; Maps</button> Data: Us',
  ],
  ['Maps<img src="x" onerror="buy()"><script>buy()</script>', 'Mapsbuy()'],
  ['<a href="javascript:buy()">Maps</a>', 'Maps</button>'],
  ['<<a>img src=x onerror=buy() <svg/onload=buy()', 'img src=x onerror=buy() '],
])('unsafe HTML is removed from the map’s attribution: %s', (html, shown) => {
  expect(safeAttribution(html)).toBe(shown);
});
