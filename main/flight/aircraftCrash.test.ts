import { expect, test } from 'vitest';
import type { ActiveMission, MissionPhase } from '../../rules/records/mission.ts';
import type { ServerSettlement, StoredMissionProgress } from '../../rules/records/missionProgress.ts';
import { readStoredMissionCrewState, storeMission } from '../save/storedMission.ts';
import { createSaveWithSimulatedPage } from '../shell/testSaveWithSimulatedPage.ts';
import { createCrashRecorder } from './aircraftCrash.ts';

interface Flight {
  readonly mission?: Partial<ActiveMission>;
  readonly phase?: MissionPhase;
  readonly progress?: StoredMissionProgress;
  readonly level?: number;
  /** When the crash happens, in milliseconds from now. */
  readonly at?: number;
}
const armed = (ago: number) => ({ landingDetection: { crashArmedAt: -ago } });
const settled = { settlementPrep: { ready: true, settlement: { net_earned: 1 } as ServerSettlement } };
const stopped = { settlementPrep: { requested: true }, postArrivalGraceGranted: true };
const report = { at: 1, grade: 'Good', landing: {}, timing: {} } as const;

test.each<[string, Flight, boolean | undefined, boolean]>([
  ['a crash in flight is stored', {}, true, true],
  ['a crash before the departure is not stored', { phase: 'IDLE' }, undefined, false],
  ['a crash that lies in the future is not stored', { at: 1 }, false, false],
  ['a crash of an earlier flight is not stored', { at: -2, progress: armed(1) }, false, false],
  ['a crash of this flight is stored', { at: -1, progress: armed(1) }, true, true],
  ['a crash after the settlement is not stored', { progress: settled }, undefined, false],
  ['a crash while the server prices the landed flight is not stored', { progress: stopped }, undefined, false],
  ['a crash after the check ride is not stored', { progress: { report }, mission: { isCheckRide: true } }, undefined, false],
  ['a crash of a beginner is not stored', { level: 5 }, undefined, false],
  ["a beginner's crash in a check ride is stored", { level: 5, mission: { isCheckRide: true } }, true, true],
  ['a crash while taxiing is not stored', { phase: 'AT_DEPARTURE' }, undefined, false],
])(
  "a crash that the simulator reports is stored only if it counts as a crash of the player's flight: %s",
  (_, flight, verdict, isStored) => {
    const { gameState: db, clock } = createSaveWithSimulatedPage();
    const { mission = {}, phase = 'IN_FLIGHT', progress = {}, level = 6, at = 0 } = flight;
    db.prepare('INSERT INTO user_status (id, level) VALUES (1, ?)').run(level);
    const { crashArmedAt, ...landing } = progress.landingDetection ?? {};
    const armedAt = crashArmedAt !== undefined && { crashArmedAt: clock.now() + crashArmedAt };
    storeMission(db, { token: 't', ...mission } as ActiveMission, phase, {
      ...progress,
      landingDetection: { ...landing, ...armedAt, touchdownFpm: 80 },
    });
    const record = createCrashRecorder({ save: { getGameStateDb: () => db }, clock });
    const signal = { id: 'c', source: 'CRASHED', sessionId: 's', occurredAt: clock.now() + at } as const;
    expect(record.recordSimulatorCrash(signal)).toBe(verdict);
    expect(record.storedFlightCrashed('t')).toBe(isStored);
    expect(record.storedFlightCrashed('another')).toBe(false);
    expect(readStoredMissionCrewState(db).progress?.landingDetection?.touchdownFpm).toBe(80);
  },
);
