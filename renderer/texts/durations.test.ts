import { expect, test, vi } from 'vitest';
import { fillDuration, hoursAndMinutes } from './durations.ts';

vi.stubGlobal('localStorage', { getItem: () => '{"language":"en"}' });

test.each([
  [-5, '0m'],
  [59.99, '59m'],
  [125, '2h 5m'],
])('%s minutes are written as %s', (minutes, text) => {
  expect(hoursAndMinutes(minutes)).toBe(text);
});

test('the time until an aircraft arrives has minutes of two digits', () => {
  expect(fillDuration('mkt_delivery_eta', 7.5)).toBe('Delivery Time ~0h 07m');
});
