import { expect, test } from 'vitest';
import type { ActiveMission, MissionPhase } from '../../rules/records/mission.ts';
import type { ServerSettlement, StoredMissionProgress } from '../../rules/records/missionProgress.ts';
import { readStoredMissionCrewState, storeMission } from '../save/storedMission.ts';
import { createPlayedSave } from '../shell/testPlayedSave.ts';
import { createCrashRecord } from './simulatorCrash.ts';

interface Flight {
  readonly mission?: Partial<ActiveMission>;
  readonly phase?: MissionPhase;
  readonly progress?: StoredMissionProgress;
  readonly level?: number;
  /** Milliseconds from now. */
  readonly at?: number;
}
const armed = (ago: number) => ({ landingDetection: { crashArmedAt: -ago } });
const settled = { settlementPrep: { ready: true, settlement: { net_earned: 1 } as ServerSettlement } };
const stopped = { settlementPrep: { requested: true }, postArrivalGraceGranted: true };
const report = { at: 1, grade: 'Good', landing: {}, timing: {} } as const;

test.each<[string, Flight, boolean | undefined, boolean]>([
  ['in flight', {}, true, true],
  ['before it departs', { phase: 'IDLE' }, undefined, false],
  ['that has not happened yet', { at: 1 }, false, false],
  ['of an earlier flight', { at: -2, progress: armed(1) }, false, false],
  ['of this flight', { at: -1, progress: armed(1) }, true, true],
  ['after the settlement', { progress: settled }, undefined, false],
  ['while the server prices the landed aircraft', { progress: stopped }, undefined, false],
  ['while it rates the check ride', { progress: { report }, mission: { isCheckRide: true } }, undefined, false],
  ['of a beginner', { level: 5 }, undefined, false],
  ['of a beginner in his check ride', { level: 5, mission: { isCheckRide: true } }, true, true],
  ['while it taxies', { phase: 'AT_DEPARTURE' }, undefined, false],
])('a crash that the simulator reports is stored when it counts: %s', (_, flight, verdict, isStored) => {
  const { gameState: db, clock } = createPlayedSave();
  const { mission = {}, phase = 'IN_FLIGHT', progress = {}, level = 6, at = 0 } = flight;
  db.prepare('INSERT INTO user_status (id, level) VALUES (1, ?)').run(level);
  const { crashArmedAt, ...landing } = progress.landingDetection ?? {};
  const armedAt = crashArmedAt !== undefined && { crashArmedAt: clock.now() + crashArmedAt };
  storeMission(db, { token: 't', ...mission } as ActiveMission, phase, {
    ...progress,
    landingDetection: { ...landing, ...armedAt, touchdownFpm: 80 },
  });
  const record = createCrashRecord({ save: { getGameStateDb: () => db }, clock });
  const signal = { id: 'c', source: 'CRASHED', sessionId: 's', occurredAt: clock.now() + at } as const;
  expect(record.recordSimulatorCrash(signal)).toBe(verdict);
  expect(record.storedFlightCrashed('t')).toBe(isStored);
  expect(record.storedFlightCrashed('another')).toBe(false);
  expect(readStoredMissionCrewState(db).progress?.landingDetection?.touchdownFpm).toBe(80);
});
