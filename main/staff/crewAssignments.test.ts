import { expect, test } from 'vitest';
import { addCaptainToAircraft } from '../../gameServer/testCompany.ts';
import { startTestGameServer } from '../../gameServer/testGameServer.ts';
import { openTestCompany } from '../sync/testSaveWithServer.ts';
import { createCrewAssignmentHandlers } from './crewAssignments.ts';

const gameServer = await startTestGameServer();

test('when a crew change is refused, the error names the aircraft by its id in the save, not by its id on the server', async () => {
  const company = await openTestCompany(gameServer, (turn) => void addCaptainToAircraft(turn));
  const handlers = createCrewAssignmentHandlers(company);
  const pilots = company.gameState.prepare<[], [number, string]>(
    "SELECT hired_id, pilot_slot FROM hired_employees WHERE role = 'PILOT'",
  );
  const [pilot = 0] = pilots.raw().get() ?? [];
  const assign = (aircraftLocalId: number, captainHiredId: number | null, copilotHiredId: number | null) =>
    handlers['v1:employee-assign-batch']([{ aircraftLocalId, captainHiredId, copilotHiredId }]);
  expect(await assign(1, null, pilot)).toMatchObject({ ok: true });
  expect(pilots.raw().get()).toEqual([pilot, 'COPILOT']);
  const refused = await assign(1, pilot, pilot);
  const failures = expect.arrayContaining([{ aircraftLocalId: 1, code: 'CREW_INVALID', detail: null }]);
  expect(refused.ok ? null : JSON.parse(refused.message ?? '')).toEqual({ failures });
  expect(await assign(9, null, pilot)).toMatchObject({ code: 'AIRCRAFT_NOT_MIGRATED' });
  expect(await handlers['v1:employee-assign'](99, null, null, null)).toMatchObject({ code: 'EMPLOYEE_NOT_MIGRATED' });
});
