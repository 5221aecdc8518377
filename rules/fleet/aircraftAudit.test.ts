import { expect, test } from 'vitest';
import { auditAircraftSnapshot, auditChangedFields } from './aircraftAudit.ts';

test('the log keeps what changed, a field that only came up included', () => {
  const before = auditAircraftSnapshot({ ai_status: 'IDLE', status: '대기중' }, false);
  const after = auditAircraftSnapshot({ ai_status: 'TRANSIT', status: '대기중', dealer_icao: null }, true);

  expect(before).toEqual({ player_assigned: false, status: '대기중', ai_status: 'IDLE' });
  expect(Object.entries(auditChangedFields(before, after))).toEqual([
    ['ai_status', { before: 'IDLE', after: 'TRANSIT' }],
    ['dealer_icao', { before: null, after: null }],
    ['player_assigned', { before: false, after: true }],
  ]);
});
