import { afterEach, expect, test } from 'vitest';
import { addCaptainToAircraft } from '../../gameServer/testCompany.ts';
import { startTestGameServer } from '../../gameServer/testGameServer.ts';
import { V1_MUTATIONS } from '../serverLink/serverCalls.ts';
import { createCrewAssignmentHandlers } from '../staff/crewAssignments.ts';
import { openTestCompany } from './testSaveWithServer.ts';

const gameServer = await startTestGameServer();
const { switches } = gameServer;
afterEach(() => switches.calm({}));

/** Opens a company with a captain for its aircraft. */
const createCompany = () => openTestCompany(gameServer, (turn) => void addCaptainToAircraft(turn));
const findPilot = (read: (sql: string) => unknown) =>
  (
    read("SELECT hired_id, pilot_slot FROM hired_employees WHERE role = 'PILOT'") as [{ hired_id: number; pilot_slot: string }]
  )[0];

test('if the answer to a crew change got lost, the staff list from the server shows whether the change was made', async () => {
  const company = await createCompany();
  const { updateStaff, read, requestJournal, collectLateAnswers } = company;
  const { hired_id } = findPilot(read);
  const assign = () => createCrewAssignmentHandlers(company)['v1:employee-assign'](hired_id, 1, 'COPILOT', null);
  expect(await gameServer.loseAnswers(V1_MUTATIONS.employeeAssign, assign)).toMatchObject({ code: 'NETWORK_ERROR' });
  expect([findPilot(read).pilot_slot, requestJournal.pending().length]).toEqual(['CAPTAIN', 1]);
  // The first request for the list gets no answer, either.
  switches.drop({ path: '/v1/employees' });
  expect(await updateStaff()).toEqual({ ok: true, inserted: 0, updated: 2, removed: 0 });
  expect(findPilot(read).pilot_slot).toBe('COPILOT');
  await collectLateAnswers();
  expect(requestJournal.pending()).toEqual([]);
});

test('if the company changes while the staff list is being read from the server, the list is read again', async () => {
  const { updateStaff, raiseMovementCommitVersion, requestContext, read } = await createCompany();
  const whileAsked = async (change: () => void) => {
    const answer = updateStaff();
    change();
    return answer;
  };
  expect(await whileAsked(raiseMovementCommitVersion)).toMatchObject({ ok: true });
  const before = read('SELECT * FROM hired_employees');
  expect(await whileAsked(requestContext.invalidate)).toMatchObject({ code: 'REQUEST_CONTEXT_CHANGED' });
  expect(read('SELECT * FROM hired_employees')).toEqual(before);
});
