import { expect, test } from 'vitest';
import type { CrewSnapshot } from '../../rules/records/mission.ts';
import { buildCompletePayload, type FlownMission } from './completedFlightPriceRequest.ts';

const fleet = [
  { id: 1, server_instance_id: 'a1' },
  { id: 2, server_instance_id: null },
];
const seat = { role: 'PILOT', status: 'ASSIGNED', assigned_aircraft_id: 1 } as const;
const crew = [
  { ...seat, hired_id: 10, server_instance_id: 'p10', pilot_slot: 'CAPTAIN' },
  { ...seat, hired_id: 11, server_instance_id: 'p11', pilot_slot: 'COPILOT' },
  { ...seat, hired_id: 12, server_instance_id: 'p12', pilot_slot: null, status: 'UNASSIGNED' },
] as const;
const flown: FlownMission = { aircraftLocalId: 1, offerToken: 't', copilotHiredId: null };
const frozen: CrewSnapshot = {
  version: 1,
  state: 'CONFIRMED',
  locked: true,
  aircraftLocalId: 1,
  aircraftInstanceId: 'a1',
  captainHiredId: 20,
  copilotHiredId: null,
  captainInstanceId: 'p20',
  copilotInstanceId: null,
};
const body = { offer_token: 't', aircraft_instance_id: 'a1', captain_instance_id: 'p10', copilot_instance_id: 'p11' };

test.each<[string, Partial<FlownMission>, object]>([
  ['the pilots who are assigned to the aircraft', {}, body],
  ['the copilot whom the player chose', { copilotHiredId: 12 }, { ...body, copilot_instance_id: 'p12' }],
  ['the crew that departed', { crewSnapshot: frozen }, { ...body, captain_instance_id: 'p20', copilot_instance_id: null }],
  [
    'only times that were measured, in whole seconds',
    { airborneSec: 90.9, blockSec: Number.NaN, xpElapsedSec: -1, timePolicy: 'COMPLETE_CLICK_V1', landingGrade: 'Good' },
    { ...body, airborne_sec: 90, time_policy: 'COMPLETE_CLICK_V1', landing_grade: 'Good' },
  ],
])("the request to price a flight contains the flight's crew and measured times (case: %s)", (_what, change, payload) => {
  expect(buildCompletePayload({ ...flown, ...change }, fleet, crew)).toStrictEqual({ ok: true, payload });
});

test.each<[string, Partial<FlownMission>]>([
  ['no_aircraft', { aircraftLocalId: 0 }],
  ['aircraft_not_migrated', { aircraftLocalId: 2 }],
  ['crew_not_confirmed', { crewSnapshot: { ...frozen, locked: false } }],
  ['crew_not_confirmed', { crewSnapshot: { ...frozen, aircraftInstanceId: 'sold' } }],
])("a flight isn't priced if its aircraft or crew is uncertain (reason: %s, case %#)", (reason, change) => {
  expect(buildCompletePayload({ ...flown, ...change }, fleet, crew)).toEqual({ ok: false, reason });
});
