import { expect, test } from 'vitest';
import type { ActiveMission } from '../records/mission.ts';
import { DEFAULT_FLIGHT_VALIDATION } from './flightValidation.ts';
import { canRestoreReadyArrival, hasRecordedFinalStop } from './restoredArrival.ts';

const mission: ActiveMission = {
  id: 'm1',
  departure: 'RKSI',
  arrival: 'RKPC',
  missionType: 'PAX',
  title: '',
  description: '',
  reward: 0,
  aircraftCategory: 'Jet',
  token: 'signed',
};
const stopped = {
  activeMission: mission,
  phase: 'APPROACHING_ARRIVAL' as const,
  landingDetection: { prevOnGround: true, flightStartAt: 1, touchdownFpm: 150, touchdownGForce: 1.1, touchdownValid: true },
  landingBgm: { prevOnGround: true, touchdownAt: null, played: true },
  flightValidation: DEFAULT_FLIGHT_VALIDATION,
  aiProgressGate: {
    preflightGraceRemainingSec: 0,
    preflightGraceExpiresAt: null,
    postArrivalGraceRemainingSec: 1800,
    postArrivalGraceGranted: true,
    postArrivalGraceStartedAt: 1000,
    blockedByInvalidResume: false,
    lastAiTickPos: null,
  },
};

test.each([
  ['the last landing of a mission', {}, true],
  ['the way out of a round trip', { activeMission: { ...mission, isRoundTrip: true } }, false],
  ['its way back', { activeMission: { ...mission, isRoundTrip: true, leg: 2 as const } }, true],
  ['an unsigned mission', { activeMission: { ...mission, token: '' } }, false],
  ['a check ride', { activeMission: { ...mission, isCheckRide: true } }, false],
  ['a competitive contract', { activeMission: { ...mission, isCompetitive: true } }, false],
  ['an earlier phase', { phase: 'IN_FLIGHT' as const }, false],
  ['a crash', { landingDetection: { ...stopped.landingDetection, crashDetected: true } }, false],
  ['a failed flight', { flightValidation: { ...DEFAULT_FLIGHT_VALIDATION, invalidated: true } }, false],
  ['a stop in the future', { aiProgressGate: { ...stopped.aiProgressGate, postArrivalGraceStartedAt: 5001 } }, false],
])('a stop recorded before a restart: %s', (_, change, recorded) => {
  expect(hasRecordedFinalStop({ ...stopped, ...change }, 5000)).toBe(recorded);
});

const prepared = {
  phase: 'APPROACHING_ARRIVAL' as const,
  ready: true,
  allowRollout: false,
  invalidResume: false,
  validatedArrivalAt: 1000,
  at: 5000,
  savedAtArrivalClose: true,
  savedGroundSpeed: 4,
  atArrivalClose: true,
  onGround: true,
  groundSpeed: 4,
};

test.each([
  ['standing', {}, true],
  ['rolling out after a valid touchdown', { allowRollout: true, savedGroundSpeed: 49, groundSpeed: 45 }, true],
  ['rolling out without one', { groundSpeed: 45 }, false],
  ['saved while rolling out without one', { savedGroundSpeed: 45 }, false],
  ['saved elsewhere', { savedAtArrivalClose: false }, false],
  ['arrived in the future', { validatedArrivalAt: 5001 }, false],
  ['never arrived', { validatedArrivalAt: null }, false],
  ['not prepared', { ready: false }, false],
  ['resumed against the rules', { invalidResume: true }, false],
])('a prepared arrival, %s: taken up again %s', (_, change, restored) => {
  expect(canRestoreReadyArrival({ ...prepared, ...change })).toBe(restored);
});
