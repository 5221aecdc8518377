import { expect, test } from 'vitest';
import { exampleAircraftType } from '../../rules/missions/testAircraft.ts';
import type { AirportWithRunways } from '../../rules/records/airports.ts';
import type { ActiveMission } from '../../rules/records/mission.ts';
import type { ReceivedFlightData } from '../../rules/records/simulatorMessages.ts';
import type { HiredEmployee } from '../../rules/records/staff.ts';
import type { OwnedAircraft } from '../state/ownedAircraft.ts';
import { castPartialObject, loadPage } from '../state/testStoresFilledFromSave.ts';

const airport = (icao: string, lat: number) =>
  castPartialObject<AirportWithRunways>({
    icao,
    lat,
    lon: 127,
    type: 'small_airport',
    iso_country: 'KR',
    continent: 'AS',
    runways: [],
  });
const airports = [airport('RKPU', 35), airport('RKTH', 35.5), airport('RKPC', 36.4)];

test('a mechanic’s skill lets an aircraft fly more hours before its next maintenance, but only if the aircraft takes off from the hub', async () => {
  const rolls: Record<string, boolean> = {};
  const page = await loadPage(null, {
    pendingRequests: async () => [],
    getMovementProjection: () => ({ epoch: '', sequence: 1, aircraft: [], employees: [], aiMissions: [] }),
    getMissionExclusions: async () => ({ icaos: [] }),
    getById: async () => exampleAircraftType(),
    getByIcao: async (icao) => airports.find((each) => each.icao === icao) ?? null,
    queryBounds: async () => airports,
    aiSearch: async () => ({ ok: true, plan: { id: 'search', origin: 'RKPU', phase: 'searching', rolls } }),
  });
  Object.assign(window, { simAPI: { getCurrentStatus: async () => false } });
  const { useSimConnectStore } = await import('../state/simConnectStore.ts');
  const { dispatchAiMission } = await import('./dispatch.ts');
  page.useMissionStore.setState({ activeMission: castPartialObject<ActiveMission>({ id: 'own' }) });
  useSimConnectStore.setState({ flightData: castPartialObject<ReceivedFlightData>({ groundSpeed: 0 }) });
  const skills = [castPartialObject<HiredEmployee['skills'][number]>({ skill_id: 'M08', val_cap: 0.4 })];
  const post = { status: 'ASSIGNED', assigned_icao: 'RKPU', role: 'MECHANIC', grade: 'SSR', current_level: 50 } as const;
  const mechanic = castPartialObject<HiredEmployee>({ ...post, hired_id: 1, skills });
  const parked = { id: 1, category: 'Single Piston', parked_icao: 'RKPU', crew_required: 1, ai_status: 'IDLE' } as const;
  /** Returns the airports that the crew asks about, and then the one where the mission begins. */
  const search = async (hobbs_hours: number, icaoWithMission: string) => {
    const aircraft = castPartialObject<OwnedAircraft>({ ...parked, hobbs_hours });
    page.useStaffStore.setState({ employees: [mechanic] });
    page.usePlayerStore.setState({ hubIcaos: ['RKPU'], aircraft: [aircraft], balance: 1000 });
    Object.assign(rolls, { RKPU: false, RKTH: false, [icaoWithMission]: true });
    page.takeCalls();
    await dispatchAiMission(castPartialObject<HiredEmployee>({ name: 'Bo' }), aircraft, () => true);
    return page.takeCalls().flatMap(([member, , command]) => {
      const { icao, candidate } = Object(command);
      return (member === 'aiSearch' && (icao ?? candidate?.departure)) || [];
    });
  };
  expect(await search(11, 'RKTH')).toEqual(['RKPU', 'RKTH', 'RKTH']);
  expect(await search(12.2, 'RKTH')).toEqual(['RKPU']);
  expect(await search(12.2, 'RKPU')).toEqual(['RKPU', 'RKPU']);
});
