import { expect, test } from 'vitest';
import type { ActiveMission, CrewSnapshot, LeaseAcceptance, MissionPhase } from '../../rules/records/mission.ts';
import { mergeMissionCrewForSave } from './mergeCrew.ts';

const crew: CrewSnapshot = {
  version: 1,
  state: 'CONFIRMED',
  locked: false,
  aircraftLocalId: 1,
  aircraftInstanceId: 'a',
  captainHiredId: 7,
  captainInstanceId: 'c',
  copilotHiredId: null,
  copilotInstanceId: null,
};
const mission = { id: 'm', token: 't', selectedAircraftId: 1, captainHiredId: 7, copilotHiredId: null } as ActiveMission;
const stored: ActiveMission = { ...mission, crewSnapshot: crew };
const locked: ActiveMission = { ...mission, crewSnapshot: { ...crew, locked: true } };
const receipt = { offer_id: 'o' } as LeaseAcceptance;

test.each<[string, ActiveMission | null, MissionPhase, Partial<ActiveMission>, MissionPhase, object | string]>([
  ['a new one brings no crew', null, 'IDLE', { crewSnapshot: crew, leaseAcceptance: receipt }, 'IDLE', mission],
  ['a new one has not departed', null, 'IDLE', {}, 'IN_FLIGHT', 'CREW_NOT_CONFIRMED'],
  ['a new contract may have', null, 'IDLE', { isCompetitive: true }, 'IN_FLIGHT', { ...mission, isCompetitive: true }],
  ['a completed one makes room', stored, 'COMPLETED', { token: 'u' }, 'IDLE', { ...mission, token: 'u' }],
  ['another mission', stored, 'IDLE', { token: 'u' }, 'IDLE', 'MISSION_CHANGED'],
  ['another aircraft', stored, 'IDLE', { selectedAircraftId: 2 }, 'IDLE', 'MISSION_AIRCRAFT_CHANGED'],
  ['another kind', stored, 'IDLE', { isCheckRide: true }, 'IDLE', 'MISSION_AIRCRAFT_CHANGED'],
  ['a departure without the lock', stored, 'IDLE', {}, 'AT_DEPARTURE', 'CREW_NOT_CONFIRMED'],
  ['a flight with another captain', locked, 'AT_DEPARTURE', { captainHiredId: 9 }, 'IN_FLIGHT', locked],
  [
    'a flight with another receipt',
    { ...locked, leaseAcceptance: receipt },
    'IN_FLIGHT',
    { leaseAcceptance: { ...receipt, offer_id: 'p' } },
    'IN_FLIGHT',
    { ...locked, leaseAcceptance: receipt },
  ],
  [
    'an old flight that failed',
    mission,
    'IN_FLIGHT',
    { captainHiredId: 9 },
    'IDLE',
    { captainHiredId: 7, crewSnapshot: { state: 'SYNC_REQUIRED', locked: true, captainHiredId: 7 } },
  ],
])('of a saved mission, crew and aircraft stay as they are: %s', (_, before, storedPhase, changes, phase, expected) => {
  const merged = mergeMissionCrewForSave(before, storedPhase, { ...mission, ...changes }, phase);
  if (typeof expected === 'string') expect(merged).toEqual({ ok: false, code: expected });
  else if ('crewSnapshot' in expected || before) expect(merged).toMatchObject({ ok: true, mission: expected });
  else expect(merged).toEqual({ ok: true, mission: expected });
});
