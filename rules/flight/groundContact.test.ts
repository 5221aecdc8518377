import { expect, test } from 'vitest';
import {
  isArrivalCompletionGroundContact,
  isArrivalGroundContact,
  isArrivalPrepareGroundContact,
  isLandingMusicGroundContact,
  isTakeoffTelemetry,
} from './groundContact.ts';

test.each<[speed: number | undefined, holds: string]>([
  [0, 'stopped rollout music'],
  [4.9, 'stopped rollout music'],
  [5, 'rollout music'],
  [35, 'rollout music'],
  [35.1, 'rollout'],
  [50, ''],
  [-2, 'music'],
  [Number.NaN, ''],
  [undefined, ''],
])(
  'the speed after a landing shows whether the aircraft has stopped or is still rolling out (speed: %s kt, recognised: "%s")',
  (groundSpeed, holds) => {
    const contact = { atArrivalClose: true, onGround: true, groundSpeed };
    const held = [
      isArrivalGroundContact(contact) && 'stopped',
      isArrivalPrepareGroundContact(contact) && 'rollout',
      isLandingMusicGroundContact(contact) && 'music',
    ];
    expect(held.filter(Boolean).join(' ')).toBe(holds);
    expect(isArrivalCompletionGroundContact({ ...contact, phase: 'APPROACHING_ARRIVAL' })).toBe(holds.startsWith('stopped'));
    expect(isArrivalCompletionGroundContact({ ...contact, phase: 'INTER_STOP' })).toBe(false);
    for (const elsewhere of [{ atArrivalClose: false }, { onGround: false }, { onGround: undefined }]) {
      expect(isArrivalPrepareGroundContact({ ...contact, ...elsewhere })).toBe(false);
      expect(isLandingMusicGroundContact({ ...contact, ...elsewhere })).toBe(false);
    }
  },
);

test('an aircraft counts as taking off when it is in the air and faster than 50 kt', () => {
  expect(isTakeoffTelemetry(50.1, false)).toBe(true);
  expect(isTakeoffTelemetry(50, false)).toBe(false);
  expect(isTakeoffTelemetry(80, true)).toBe(false);
  expect(isTakeoffTelemetry(80, undefined)).toBe(false);
});
