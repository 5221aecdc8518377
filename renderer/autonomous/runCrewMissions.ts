/** Runs the hired crews' missions while the mission screen is open. The missions advance only while the player flies. */
import { combineCleanups } from '../combineCleanups.ts';
import { useUnsavedFlightState } from '../flight/unsavedFlightState.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { useSimConnectStore } from '../state/simConnectStore.ts';
import { createDispatchLoop } from './dispatchLoop.ts';
import { createCompletionHandlers } from './missionCompletion.ts';
import { advanceCrewMissions, TICK_SEC } from './progress.ts';

/** Every `SCAN_TICKS` ticks, crews that have become free are sent on their next mission. */
const SCAN_TICKS = 2;

/** Starts the hired crews' work. Returns the function that stops their work. */
export const runCrewMissions = (): (() => void) => {
  let isLive = true;
  let timer: ReturnType<typeof setInterval> | undefined;
  let ticks = 0;
  const loop = createDispatchLoop(() => isLive);
  const completions = createCompletionHandlers(loop.redispatch);

  const tick = (): void => {
    if (!advanceCrewMissions((row) => void completions.handleAiComplete(row))) return;
    ticks += 1;
    if (ticks % SCAN_TICKS === 0) loop.scanIdle();
  };
  completions.recordMissed().catch((error) => console.warn('[AI] missed flights:', error));
  // The first tick has to wait until the save holds the progress that the server has recorded for all missions.
  window.v1API.aiRuntimeGate().then(
    () => {
      if (!isLive) return;
      window.v1API.diagMark('aiTick:registered');
      timer = setInterval(tick, TICK_SEC * 1000);
    },
    (error) => console.warn('[AI] no time passes for the crews:', error),
  );

  loop.startTimer();
  loop.awaitDeparture();
  const end = combineCleanups([
    ...[useSimConnectStore, useMissionStore, useUnsavedFlightState].map((store) => store.subscribe(loop.awaitDeparture)),
    usePlayerStore.subscribe(({ aiActiveMissions, hubIcaos }, before) => {
      if (hubIcaos !== before.hubIcaos) loop.startTimer();
      if (aiActiveMissions !== before.aiActiveMissions) completions.finishVanished(before.aiActiveMissions);
    }),
  ]);
  return () => {
    isLive = false;
    clearInterval(timer);
    loop.end();
    end();
  };
};
