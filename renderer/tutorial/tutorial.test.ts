import { expect, test, vi } from 'vitest';
import type { OwnedAircraftRow } from '../../rules/records/aircraft.ts';
import type { ActiveMission } from '../../rules/records/mission.ts';
import type { UserStatusRow } from '../../rules/records/player.ts';
import type { HiredEmployeeRow } from '../../rules/records/staff.ts';
import { castPartialObject, loadPage } from '../state/testStoresFilledFromSave.ts';
import { type CompanySnapshot, isTutorialTaskComplete } from './tutorialTasks.ts';

vi.stubGlobal('localStorage', { getItem: () => '{"language":"en"}' });

const founded: CompanySnapshot = {
  playerAircraftId: null,
  hasMission: false,
  totalFlights: 0,
  hubIcao: 'RKSI',
  aircraft: [{ id: 1, ai_status: 'AWAITING_APPROVAL' }],
  employees: [],
};
const someone = castPartialObject<HiredEmployeeRow>({
  role: 'HR',
  status: 'ASSIGNED',
  assigned_icao: 'RKSI',
}) as HiredEmployeeRow;
const captain: HiredEmployeeRow = { ...someone, role: 'PILOT', pilot_slot: 'CAPTAIN', assigned_aircraft_id: 1 };
const mechanic: HiredEmployeeRow = { ...someone, role: 'MECHANIC' };
const leaving: CompanySnapshot['aircraft'] = [{ id: 1, ai_status: 'DISPATCH_COUNTDOWN' }];

test.each<[number, Partial<CompanySnapshot>, boolean]>([
  [1, {}, false],
  [1, { playerAircraftId: 1 }, true],
  [2, { hasMission: true }, true],
  [2, { totalFlights: 1 }, true],
  [3, { hasMission: true }, false],
  [4, {}, false],
  [5, { employees: [mechanic] }, false],
  [6, { employees: [captain] }, true],
  [6, { employees: [captain], playerAircraftId: 1 }, false],
  [6, { employees: [{ ...captain, pilot_slot: 'COPILOT' }] }, false],
  [7, { employees: [captain] }, false],
  [7, { employees: [captain], aircraft: leaving }, true],
  [7, { employees: [captain], aircraft: [{ id: 1, ai_status: 'IDLE' }] }, true],
  [7, { employees: [{ ...captain, assigned_aircraft_id: 2 }], aircraft: leaving }, false],
  [8, { employees: [someone] }, false],
  [8, { employees: [mechanic] }, true],
  [8, { employees: [mechanic], hubIcao: 'RJTT' }, false],
  [8, { employees: [{ ...mechanic, assigned_icao: null }], hubIcao: undefined }, false],
  [9, { playerAircraftId: 1 }, false],
])('tutorial task %i counts as done in a company with %j: %j', (step, company, isDone) => {
  expect(isTutorialTaskComplete(step, { ...founded, ...company })).toBe(isDone);
});

const beginAt = async (tutorial_step: number) => {
  const page = await loadPage({ user: castPartialObject<UserStatusRow>({ tutorial_step }) });
  const { advanceTutorialTalk, advanceTutorialWhenTaskDone, isTaskDone, resolveTutorialDialogue, getWhatGuideHasSaid } =
    await import('./tutorialTalk.ts');
  const { getTutorialStepDef } = await import('./tutorialSteps.ts');
  const now = () => page.usePlayerStore.getState().tutorialStep;
  const bubble = () => {
    const step = getTutorialStepDef(now());
    return step && resolveTutorialDialogue(step, isTaskDone(now()), getWhatGuideHasSaid(now()));
  };
  advanceTutorialWhenTaskDone();
  return {
    ...page,
    now,
    /** Confirms the guide's texts until she has nothing more to say or the next step begins. Returns these texts. */
    listen: () => {
      const step = now();
      const heard: string[] = [];
      for (let shown = bubble(); shown?.visible && now() === step; shown = bubble()) {
        heard.push(shown.text);
        advanceTutorialTalk(shown.action);
      }
      return heard;
    },
  };
};

test('the tutorial skips a task that is already done, unless the guide has something to say about the result', async () => {
  const { listen, now, usePlayerStore, useMissionStore, takeCalls } = await beginAt(0);
  expect(listen()).toHaveLength(1);
  expect(now()).toBe(1);
  useMissionStore.setState({ activeMission: castPartialObject<ActiveMission>({}) });
  const { careerStats } = usePlayerStore.getState();
  usePlayerStore.setState({ assignedAircraftId: 1 });
  expect(now()).toBe(3);
  expect(listen()).toHaveLength(1);
  usePlayerStore.setState({ careerStats: { ...careerStats, totalFlights: 1 } });
  expect(now()).toBe(4);
  expect(takeCalls()).toContainEqual(['saveUser', { tutorial_step: 4 }]);

  const aircraft = [1, 2].map((id) => castPartialObject<OwnedAircraftRow>({ id }));
  usePlayerStore.setState({ aircraft: aircraft as never });
  expect(now()).toBe(4);
  expect(listen()).toHaveLength(3);
  expect(now()).toBe(5);
});

test('the tutorial still gives hints on recruiting if the company already has a pilot', async () => {
  const { listen, now, useStaffStore } = await beginAt(5);
  // While the save has no staff, the store holds sample employees. The pilot among them must not complete the task.
  expect(useStaffStore.getState().employees.some(({ role }) => role === 'PILOT')).toBe(true);
  listen();
  expect(now()).toBe(5);
  const next = await beginAt(5);
  next.useStaffStore.setState({ employees: [{ ...captain, assigned_aircraft_id: null } as never] });
  expect(next.now()).toBe(5);
  expect(next.listen()).toHaveLength(2);
  expect(next.now()).toBe(6);
});

test('the guide says nothing more after her farewell', async () => {
  const { listen, now } = await beginAt(9);
  expect(listen()).toHaveLength(1);
  expect(now()).toBe(10);
  expect(listen()).toEqual([]);
});
