import { renderToStaticMarkup } from 'react-dom/server';
import { expect, test } from 'vitest';
import type { MissionState } from '../state/missionStoreTypes.ts';
import { loadPage } from '../state/testStoresFilledFromSave.ts';

const { useMissionStore } = await loadPage(null);
const { QuitWarning } = await import('./QuitWarning.tsx');
// `renderToStaticMarkup` shows a store's initial state, so the tests change the initial state itself.
const shown = useMissionStore.getInitialState();
const noMission = { ...shown };
const landed = {
  landingDetection: { ...shown.landingDetection, touchdownValid: true },
  settlementPrep: { ...shown.settlementPrep, requested: true },
};

test.each<[string, isWarned: boolean, Partial<MissionState>]>([
  ['before the flight', false, { phase: 'IDLE' }],
  ['while ready to take off', true, { phase: 'AT_DEPARTURE' }],
  ['in the air', true, { phase: 'IN_FLIGHT' }],
  ['between the legs of a round trip', true, { phase: 'INTER_STOP' }],
  ['after a landing that counts', false, { phase: 'APPROACHING_ARRIVAL', ...landed }],
])('a player who is about to leave the game is warned only during a flight (%s, warned: %s)', (_, isWarned, flight) => {
  Object.assign(shown, noMission, flight);
  expect(renderToStaticMarkup(<QuitWarning />) !== '').toBe(isWarned);
});
