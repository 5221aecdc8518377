/**
 * For tests: runs the whole program and its server, with a company whose flight has landed, and loads the page that settles the
 * flight.
 */
import { randomUUID } from 'node:crypto';
import { expect, onTestFinished, vi } from 'vitest';
import type { TestGameServer } from '../../gameServer/testGameServer.ts';
import { createFlyingPlayer } from '../../main/flight/testFlyingPlayer.ts';
import { replacePortFile, startTestBackend } from '../../main/simulator/testBackend.ts';
import { startTestProgram, type TestProgram } from '../../main/sync/testProgram.ts';
import type { ActiveMission } from '../../rules/records/mission.ts';
import type { StoredMissionProgress } from '../../rules/records/missionProgress.ts';
import type { CheckRideStatus } from '../../rules/records/player.ts';
import { SilentAudio } from '../sound/testSilentAudio.ts';
import { stubVisiblePage } from '../testSimulatedPageVisibility.ts';

/** Loads the page of a running program, and continues the mission in the program's save. */
export const openPage = async (game: TestProgram) => {
  vi.resetModules();
  vi.stubGlobal('Audio', SilentAudio);
  stubVisiblePage(game);
  const { useMissionStore } = await import('../state/missionStore.ts');
  const { usePlayerStore } = await import('../state/playerStore.ts');
  const { useAuthorityStore } = await import('../state/serverAndSimulatorStatus.ts');
  const { useUnsavedFlightState } = await import('../flight/unsavedFlightState.ts');
  const { useFlightResult } = await import('./completedFlightResult.ts');
  const { followMainProcess } = await import('../shell/effects/storeUpdatesFromMainProcess.ts');
  const { followMissions } = await import('../shell/effects/missionUpdatesFromMainProcess.ts');
  const { updateCompanyFromServer, keepCompanySynced } = await import('../company/useCompanySync.ts');
  const { followMissionFailures, showMissionFailure, useMissionFailure } = await import(
    '../mission/failureNoticesUntilConfirmed.ts'
  );
  const { startFlightSession } = await import('../mission/flightSession.ts');
  const { handleRealComplete, requestSettlementPrepare } = await import('./priceAndReportLandedFlight.ts');
  const { handleAbandon } = await import('./abandonCurrentMission.ts');
  const { useSimConnectStore } = await import('../state/simConnectStore.ts');

  const ends = [followMainProcess(), followMissions(), keepCompanySynced(), followMissionFailures()];
  await updateCompanyFromServer();
  ends.push(startFlightSession(showMissionFailure));
  const stop = () => {
    for (const end of ends.splice(0)) end();
  };
  onTestFinished(stop);
  /** Makes the page believe that the aircraft is parked at the destination airport. */
  const standThere = async () => {
    await vi.waitFor(() => expect(useUnsavedFlightState.getState().arrival).not.toBeNull());
    useMissionStore.setState({ startupRestorePending: false });
    useUnsavedFlightState.setState({ arrivalLandingEligible: true });
  };
  return {
    stop,
    updateCompanyFromServer,
    mission: useMissionStore.getState,
    player: usePlayerStore.getState,
    screen: useUnsavedFlightState.getState,
    phase: () => useAuthorityStore.getState().status.phase,
    failure: () => useMissionFailure.getState().failure,
    result: () => useFlightResult.getState().result,
    giveUp: () => handleAbandon(() => undefined),
    crash: () => useSimConnectStore.setState({ crash: { id: 'c', source: 'CRASHED', sessionId: 's', occurredAt: Date.now() } }),
    askForPrice: async () => {
      await standThere();
      requestSettlementPrepare();
    },
    report: async () => {
      await standThere();
      useMissionStore.setState({ canComplete: true });
      await handleRealComplete();
    },
  };
};

const landed: StoredMissionProgress = {
  postArrivalGraceGranted: true,
  postArrivalGraceStartedAt: 1,
  landingDetection: {
    touchdownValid: true,
    touchdownFpm: 150,
    flightStartAt: 1,
    touchdownAircraft: { aircraft_id: 'SP002', category: 'Single Piston' },
  },
};

/** Starts the program with an experienced player. The returned `flyUntil` and `land` bring a mission as far as a test needs. */
export const startCompany = async (gameServer: TestGameServer) => {
  const { switches } = gameServer;
  replacePortFile();
  const backend = await startTestBackend();
  const google_sub = randomUUID();
  const game = await startTestProgram(gameServer, undefined, /start the simulator/);
  let last = game;
  onTestFinished(async () => {
    switches.calm({});
    await last.end();
  });
  await game.foundCompany(google_sub);
  switches.grant({ google_sub, economy: { balance: 1_000_000, level: 12 } });
  expect(await game.v1API.authoritySync()).toMatchObject({ phase: 'READY' });
  const player = createFlyingPlayer(game, backend);
  const flyUntil = async (phase: 'IN_FLIGHT' | 'APPROACHING_ARRIVAL') => {
    await player.accept(await player.signOffer());
    while (player.readFlight()?.phase !== phase) await player.flyOn();
  };
  return {
    game,
    player,
    backend,
    google_sub,
    flyUntil,
    /** Lands, and asks the server to price the flight. With `isServerAway`, the price comes only when the server is back. */
    land: async (isServerAway = false) => {
      await flyUntil('APPROACHING_ARRIVAL');
      const flight = player.readFlight();
      if (flight) await player.save({ ...flight, progress: { ...flight.progress, ...landed } });
      switches.offline({ on: isServerAway });
      await player.flyOn();
    },
    restart: async () => {
      await last.close();
      last = await startTestProgram(gameServer, game.machine, /start the simulator/);
      return last;
    },
  };
};

type Company = Awaited<ReturnType<typeof startCompany>>;

/** Applies for a check ride, accepts it and flies it, so that the aircraft has landed at the destination airport. */
export const flyCheckRide = async ({ game: { v1API, gameStateAPI }, player }: Company) => {
  await v1API.checkRidePay(1);
  const answer = await v1API.checkRideOffer(1);
  if (!answer.ok) throw new Error(answer.code);
  const { token, offer_id: id, dep, arr } = answer.data.offer;
  await gameStateAPI.startCheckRide({ status: 'ACTIVE', mission: { offerToken: token } } as CheckRideStatus);
  const shown = { title: '', description: '', reward: 0, aircraftCategory: 'Single', missionType: 'Training' } as const;
  const mission: ActiveMission = { id, token, departure: dep.icao, arrival: arr.icao, ...shown, isCheckRide: true };
  await player.accept(mission);
  await player.save({ mission, phase: 'APPROACHING_ARRIVAL', progress: landed });
};

export const readRewardTransactions = async ({ flightLogAPI }: TestProgram) =>
  (await flightLogAPI.getTransactions(20)).filter(({ type }) => type === 'MISSION_REWARD');
