import { expect, test } from 'vitest';
import type { ActiveMission, CrewSnapshot, LeasedAircraftMissionAcceptance, MissionPhase } from '../../rules/records/mission.ts';
import { mergeMissionCrewForSave } from './mergeMissionFromPage.ts';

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
const receipt = { offer_id: 'o' } as LeasedAircraftMissionAcceptance;

test.each<[string, ActiveMission | null, MissionPhase, Partial<ActiveMission>, MissionPhase, object | string]>([
  ["a new mission's crew is ignored", null, 'IDLE', { crewSnapshot: crew, leaseAcceptance: receipt }, 'IDLE', mission],
  ['a new mission that has already departed is refused', null, 'IDLE', {}, 'IN_FLIGHT', 'CREW_NOT_CONFIRMED'],
  ['a departed contract is accepted', null, 'IDLE', { isCompetitive: true }, 'IN_FLIGHT', { ...mission, isCompetitive: true }],
  ['a new mission replaces a completed one', stored, 'COMPLETED', { token: 'u' }, 'IDLE', { ...mission, token: 'u' }],
  ['another mission is refused', stored, 'IDLE', { token: 'u' }, 'IDLE', 'MISSION_CHANGED'],
  ['another aircraft is refused', stored, 'IDLE', { selectedAircraftId: 2 }, 'IDLE', 'MISSION_AIRCRAFT_CHANGED'],
  ['another kind of mission is refused', stored, 'IDLE', { isCheckRide: true }, 'IDLE', 'MISSION_AIRCRAFT_CHANGED'],
  ['a departure without a locked crew is refused', stored, 'IDLE', {}, 'AT_DEPARTURE', 'CREW_NOT_CONFIRMED'],
  ['another captain is ignored during the flight', locked, 'AT_DEPARTURE', { captainHiredId: 9 }, 'IN_FLIGHT', locked],
  [
    'another receipt for the leased aircraft is ignored during the flight',
    { ...locked, leaseAcceptance: receipt },
    'IN_FLIGHT',
    { leaseAcceptance: { ...receipt, offer_id: 'p' } },
    'IN_FLIGHT',
    { ...locked, leaseAcceptance: receipt },
  ],
  [
    'a failed flight from an old save without crew snapshots keeps its captain',
    mission,
    'IN_FLIGHT',
    { captainHiredId: 9 },
    'IDLE',
    { captainHiredId: 7, crewSnapshot: { state: 'SYNC_REQUIRED', locked: true, captainHiredId: 7 } },
  ],
])(
  'when the page saves a mission, only permitted changes of its crew and aircraft are stored: %s',
  (_, before, storedPhase, changes, phase, expected) => {
    const merged = mergeMissionCrewForSave(before, storedPhase, { ...mission, ...changes }, phase);
    if (typeof expected === 'string') expect(merged).toEqual({ ok: false, code: expected });
    else if ('crewSnapshot' in expected || before) expect(merged).toMatchObject({ ok: true, mission: expected });
    else expect(merged).toEqual({ ok: true, mission: expected });
  },
);
