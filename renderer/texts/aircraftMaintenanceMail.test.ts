import { expect, test, vi } from 'vitest';
import { formatMaintenanceEmailBody } from './aircraftMaintenanceMail.ts';

vi.stubGlobal('localStorage', { getItem: () => '{"language":"ja"}' });

test.each([
  [true, '社長、整備士の$&です。'],
  [false, '社長、$&です。'],
])('a Japanese mail calls its sender a mechanic only if one person writes it (one person: %s)', (isIndividual, greeting) => {
  const body = formatMaintenanceEmailBody('life_depleted_email_body', '$&', isIndividual);
  expect(body.split('\n')[0]).toBe(greeting);
  expect(body).toContain('{name}');
});
