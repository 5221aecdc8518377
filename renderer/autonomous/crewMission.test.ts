import { expect, test } from 'vitest';
import { exampleAircraftType } from '../../rules/missions/testAircraft.ts';
import type { AirportWithRunways } from '../../rules/records/airports.ts';
import type { HiredEmployee } from '../../rules/records/staff.ts';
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
  const page = await loadPage(null, {
    getByIcao: async (icao) => airports.find((each) => each.icao === icao) ?? null,
    queryBounds: async () => airports,
  });
  const { useStaffStore } = await import('../state/staffStore.ts');
  const { generateAiMissionFor } = await import('./crewMission.ts');
  const skills = [castPartialObject<HiredEmployee['skills'][number]>({ skill_id: 'M08', val_cap: 0.4 })];
  const post = { status: 'ASSIGNED', assigned_icao: 'RKPU', role: 'MECHANIC', grade: 'SSR', current_level: 50 } as const;
  useStaffStore.setState({ employees: [castPartialObject({ ...post, hired_id: 1, skills })] });
  page.usePlayerStore.setState({ hubIcaos: ['RKPU'] });
  const aircraft = castPartialObject<Parameters<typeof generateAiMissionFor>[0]['aircraft']>({
    id: 1,
    category: 'Single Piston',
    parked_icao: 'RKPU',
    crew_required: 1,
    last_maintenance_at: null,
  });
  const search = { aircraft, type: exampleAircraftType(), exclusions: new Set<string>() };
  const findAt = async (icao: string, hobbs_hours: number) =>
    (await generateAiMissionFor({ ...search, aircraft: { ...aircraft, hobbs_hours } }, icao, async () => true))?.departure;
  expect([await findAt('RKPU', 12.2), await findAt('RKTH', 12.2), await findAt('RKTH', 11)]).toEqual(['RKPU', undefined, 'RKTH']);
});
