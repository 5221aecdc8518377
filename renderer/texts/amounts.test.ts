import { expect, test, vi } from 'vitest';
import { loadPage } from '../state/testStoresFilledFromSave.ts';

test.each([
  [59.4, '59m'],
  [59.6, '1h 0m'],
  [119.94, '2h 0m'],
  [125, '2h 5m'],
])('%s minutes are written as %s', async (minutes, text) => {
  await loadPage(null);
  vi.stubGlobal('localStorage', { getItem: () => '{"language":"en"}', setItem: () => undefined });
  const { hoursAndMinutes } = await import('./amounts.ts');
  expect(hoursAndMinutes(minutes)).toBe(text);
});
