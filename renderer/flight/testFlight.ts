/**
 * Lets a test fly a simulated flight together with the real page, in faked time. The bridge between simulator and page is faked,
 * too.
 */
import path from 'node:path';
import { vi } from 'vitest';
import type { OperationConfirmedByServer } from '../../bridge/v1/missions.ts';
import { createReferenceQueries } from '../../reference/referenceQueries.ts';
import type { OwnedAircraftRow } from '../../rules/records/aircraft.ts';
import type { ActiveMission, MissionPhase } from '../../rules/records/mission.ts';
import type { CrashEvidence } from '../../rules/records/missionCrash.ts';
import type { UserStatusRow } from '../../rules/records/player.ts';
import type { AuthorityPhase } from '../../rules/records/server/connection.ts';
import type { BackendMessage } from '../../simulatedFlight/messages.ts';
import { createSimulatedFlight, type FlightRequest } from '../../simulatedFlight/requestsForSimulatedFlight.ts';
import { createSimulator } from '../../simulatedFlight/simulator.ts';
import { SilentAudio } from '../sound/testSilentAudio.ts';
import { initialMissionProgressJson } from '../state/missionProgress.ts';
import { castPartialObject, loadPage } from '../state/testStoresFilledFromSave.ts';
import type { MissionFailure } from './missionFailure.ts';

export const referenceQueriesForTests = createReferenceQueries(path.join(import.meta.dirname, '../../DB'));

const listenerOf = ({ type }: BackendMessage): string => `on${type.charAt(0).toUpperCase()}${type.slice(1)}`;

/**
 * Loads a page with an accepted mission, and loads the mission's flight in the simulator. `server` holds further functions that
 * answer the page's calls. Each has the name of its call. Without `server`, the flight is never settled.
 */
export const createTestFlight = async (
  request: FlightRequest,
  accepted: Partial<ActiveMission> = {},
  level = 10,
  server?: Readonly<Record<string, (...args: never[]) => unknown>>,
) => {
  const mission = castPartialObject<ActiveMission>({
    id: 'm',
    token: 't',
    departure: request.from,
    arrival: request.to,
    missionType: 'PAX',
    aircraftCategory: 'Single',
    reward: 1000,
    selectedAircraftId: 7,
    ...accepted,
  });
  const saved = {
    active_mission_json: JSON.stringify(mission),
    active_mission_phase: 'IDLE' as MissionPhase,
    active_mission_progress_json: initialMissionProgressJson(),
    check_ride_status: mission.isCheckRide ? JSON.stringify({ status: 'ACTIVE', mission: { offerToken: 't' } }) : null,
    level,
    current_airport_icao: request.from,
  };
  /** The company's only aircraft. */
  const aircraft = {
    id: 7,
    aircraft_id: 'SP002',
    server_instance_id: 'plane',
    parked_icao: request.from,
    status: '대기중',
    ai_status: 'IDLE',
    remaining_life_hours: 100,
  };
  const acceptedSave = { ...saved };
  const failures: MissionFailure[] = [];
  const prepared = vi.fn();
  const listeners = new Map<string, (news?: unknown) => void>();
  const hear = (message: BackendMessage) => {
    const news = 'data' in message ? message.data : 'value' in message ? message.value : undefined;
    listeners.get(listenerOf(message))?.(news);
  };
  const simulator = createSimulator((message) => hear(message));
  let tell = (_news: OperationConfirmedByServer): void => undefined;
  const bridge: Record<string, (...args: never[]) => unknown> = {
    saveActiveMission: (json: string, phase: MissionPhase, progress: string) => {
      Object.assign(saved, { active_mission_json: json, active_mission_phase: phase, active_mission_progress_json: progress });
      return Promise.resolve(true);
    },
    clearActiveMission: () => {
      Object.assign(saved, { active_mission_json: null, active_mission_phase: 'IDLE', active_mission_progress_json: null });
      return Promise.resolve(true);
    },
    getByIcao: (icao: string) => Promise.resolve(referenceQueriesForTests.airports.getByIcao(icao)),
    getAll: () => Promise.resolve(referenceQueriesForTests.aircraft.getAll()),
    matchAtcType: () => Promise.reject(new Error('NOT_BUILT')),
    missionCrewDeparture: () => {
      const missionJson = JSON.stringify({ ...mission, crewSnapshot: { state: 'CONFIRMED', locked: true, aircraftLocalId: 7 } });
      Object.assign(saved, { active_mission_json: missionJson, active_mission_phase: 'AT_DEPARTURE' });
      return Promise.resolve({ ok: true, data: { missionJson, phase: 'AT_DEPARTURE', progressJson: null } });
    },
    onDurableGameplayCompleted: (listener: (news: OperationConfirmedByServer) => void) => {
      tell = listener;
      return () => undefined;
    },
    missionCrash: (offerToken: string, _aircraft: number, evidence: CrashEvidence) => {
      const notice = { offerToken, missionJson: JSON.stringify(mission), evidence, reputationDelta: -7 };
      tell({ kind: 'MISSION_CRASH', notice, result: { economy: {} } as never });
      return Promise.resolve({ ok: true, data: {} });
    },
    missionCrashNotice: () => Promise.resolve(null),
    getMaintenanceState: () => Promise.reject(new Error('NOT_BUILT')),
  };
  for (const name of ['onMaintenanceState', 'onMissionPrepareReady', 'onMissionPrepareBlocked', 'onIndexUpdated']) {
    bridge[name] = () => () => undefined;
  }
  Object.assign(bridge, server);
  vi.stubGlobal('Audio', SilentAudio);

  let stop = (): void => undefined;
  /** Loads the page again with what was last saved, as after a crash of the program. */
  const start = async () => {
    stop();
    const { useMissionStore, usePlayerStore } = await loadPage(
      { user: castPartialObject<UserStatusRow>(saved), aircraft: [castPartialObject<OwnedAircraftRow>(aircraft as never)] },
      bridge as never,
    );
    const simAPI = new Proxy(
      { setPollRate: (ms: number) => Promise.resolve(simulator.setPollRate(ms)) },
      {
        get: (own, member: string) =>
          Reflect.get(own, member) ??
          (member.startsWith('on')
            ? (listener: () => void) => void listeners.set(member, listener)
            : () => Promise.reject(new Error('NO_ANSWER'))),
      },
    );
    Object.assign(window, { simAPI, addEventListener: () => undefined, removeEventListener: () => undefined });
    listeners.clear();
    const settlement = { requestSettlementPrepare: prepared, resumePayRequestAfterRestart: () => undefined };
    if (!server) vi.doMock('../settlement/priceAndReportLandedFlight.ts', () => settlement);
    const { ensureListeners } = await import('./simConnectListeners.ts');
    const { startFlightSession } = await import('../mission/flightSession.ts');
    const { useUnsavedFlightState } = await import('./unsavedFlightState.ts');
    const { useAuthorityStore } = await import('../state/serverAndSimulatorStatus.ts');
    const setPhase = (phase: AuthorityPhase) => useAuthorityStore.setState(({ status }) => ({ status: { ...status, phase } }));
    setPhase('READY');
    ensureListeners();
    for (const message of simulator.greet()) hear(message);
    const { followMissionFailures, showMissionFailure, useMissionFailure } = await import(
      '../mission/failureNoticesUntilConfirmed.ts'
    );
    const { watchClaimedContract } = await import('../contracts/claimedContract.ts');
    const ends = [
      watchClaimedContract(),
      useMissionFailure.subscribe(({ failure }) => failure && failures.push(failure)),
      followMissionFailures(),
      startFlightSession(showMissionFailure),
    ];
    stop = () => {
      for (const end of ends) end();
    };
    await vi.advanceTimersByTimeAsync(0);
    const { isPayObstacle } = await import('./flightHint.ts');
    const { readFlightHint } = await import('./useFlightHint.ts');
    return { useMissionStore, usePlayerStore, useUnsavedFlightState, setPhase, isPayObstacle, readFlightHint };
  };
  simulator.load(createSimulatedFlight(referenceQueriesForTests, request));
  let page = await start();

  return {
    simulator,
    /**
     * The functions with which the faked main process answers the page's calls. Each has the name of its call. A test can replace
     * them.
     */
    bridge,
    failures,
    prepared,
    /** The player and the aircraft, as the page reads them from the save when it is loaded. */
    saved,
    aircraft,
    /** What `saved` held when the mission was accepted. */
    accepted: acceptedSave,
    get mission() {
      return page.useMissionStore.getState();
    },
    get screen() {
      return page.useUnsavedFlightState.getState();
    },
    /** The key of the text that tells the player what to do next, or null. */
    get step() {
      return page.readFlightHint()?.textKey ?? null;
    },
    /** Whether the player reads that the flight won't be paid as it stands. */
    get hasObstacle() {
      return page.isPayObstacle(page.readFlightHint());
    },
    /** Sets how far save and server agree. */
    setPhase: (phase: AuthorityPhase) => page.setPhase(phase),
    /** Ends the program, and starts it again after `awayMs`. */
    restart: async (awayMs = 0) => {
      stop();
      stop = () => undefined;
      listeners.clear();
      await vi.advanceTimersByTimeAsync(awayMs);
      page = await start();
    },
    /** Flies on until `holds` is true. Returns the seconds that this took, and fails after two hours. */
    flyUntil: async (holds: () => boolean): Promise<number> => {
      for (let second = 0; second < 7200; second += 1) {
        if (holds()) return second;
        await vi.advanceTimersByTimeAsync(1000);
      }
      throw new Error('NEVER');
    },
    end: () => {
      stop();
      simulator.stop();
    },
  };
};
