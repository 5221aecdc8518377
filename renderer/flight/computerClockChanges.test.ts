import { expect, test, vi } from 'vitest';
import { evaluateFlightValidationSample, startFlightValidationCheckpoint } from '../../rules/flight/resumableFlightValidation.ts';
import type { ActiveMission } from '../../rules/records/mission.ts';
import { castPartialObject, loadPage } from '../state/testStoresFilledFromSave.ts';

const hours = (count: number): number => count * 3_600_000;
const start = Date.UTC(2026, 0, 1);

test.each([9, -9])('a flight still counts if the computer’s clock is changed by %i hours', async (changedHours) => {
  vi.useFakeTimers({ now: start });
  const { useMissionStore } = await loadPage(null);
  const { correctFlightTimes } = await import('./computerClockChanges.ts');
  const position = { lat: 37, lon: 126 };
  useMissionStore.setState({
    activeMission: castPartialObject<ActiveMission>({ id: 'm' }),
    flightValidation: { ...startFlightValidationCheckpoint({ position, at: start, groundSpeed: 250 }), firstTakeoffAt: start },
  });
  const { changeProgress } = useMissionStore.getState();
  changeProgress('aiProgressGate', { postArrivalGraceStartedAt: start });
  changeProgress('rewardTiming', { depGreenAt: start, lastConnAt: start });

  correctFlightTimes();
  vi.advanceTimersByTime(2000);
  correctFlightTimes();
  expect(useMissionStore.getState().rewardTiming.depGreenAt).toBe(start);
  vi.setSystemTime(Date.now() + hours(changedHours));
  vi.advanceTimersByTime(2000);
  correctFlightTimes();

  const { flightValidation: state, aiProgressGate: gate, rewardTiming } = useMissionStore.getState();
  const moved = start + hours(changedHours);
  expect(state).toMatchObject({ lastValidatedAt: moved, restartWindowAnchorAt: moved, firstTakeoffAt: moved });
  expect(gate).toMatchObject({ preflightGraceExpiresAt: null, postArrivalGraceStartedAt: moved });
  expect(rewardTiming).toMatchObject({ depGreenAt: moved, completeBtnActivatedAt: null, lastConnAt: moved });
  const next = { position: { lat: 37.004, lon: 126 }, at: Date.now(), groundSpeed: 250, discontinuity: true };
  expect(evaluateFlightValidationSample({ ...next, state }).teleport).toBe(false);
});

test('a flight still counts after the computer has slept for a night', async () => {
  const { useMissionStore } = await loadPage(null);
  const { correctFlightTimes } = await import('./computerClockChanges.ts');
  const flown = { position: { lat: 37, lon: 126 }, groundSpeed: 250 };
  useMissionStore.setState({
    activeMission: castPartialObject<ActiveMission>({ id: 'm' }),
    flightValidation: startFlightValidationCheckpoint({ ...flown, at: start }),
  });
  useMissionStore.getState().changeProgress('rewardTiming', { depGreenAt: start, lastConnAt: start });
  correctFlightTimes(start, 0);
  correctFlightTimes(start + hours(8), hours(8));
  const next = { ...flown, at: start + hours(8), discontinuity: true };
  expect(evaluateFlightValidationSample({ ...next, state: useMissionStore.getState().flightValidation }).teleport).toBe(false);
  expect(useMissionStore.getState().rewardTiming).toMatchObject({ depGreenAt: start, lastConnAt: start + hours(8) });
});
