import { renderToStaticMarkup } from 'react-dom/server';
import { expect, test, vi } from 'vitest';
import type { ActiveMission, MissionPhase } from '../../rules/records/mission.ts';
import { castPartialObject, loadPage } from '../state/testStoresFilledFromSave.ts';

test('while the simulator is disconnected, the player is warned if the mission can fail', async () => {
  vi.stubGlobal('localStorage', { getItem: () => '{"language":"en"}' });
  await loadPage(null);
  const { useUnsavedFlightState } = await import('../flight/unsavedFlightState.ts');
  const { ShownMissionContext } = await import('../flight/useShownMission.ts');
  const { DisconnectWarning } = await import('./FlightActions.tsx');
  const { ConnectionWarning } = await import('../header/ConnectionWarning.tsx');
  const { useMissionStore } = await import('../state/missionStore.ts');
  const { useFlightConnectionHealth } = await import('../state/serverAndSimulatorStatus.ts');
  Object.assign(useUnsavedFlightState.getInitialState(), { disconnectSinceMs: Date.now() });
  Object.assign(useFlightConnectionHealth.getInitialState(), { status: 'SIM_LOST' });
  const read = (isCompetitive: boolean, phase: MissionPhase = 'IN_FLIGHT') => {
    const activeMission = castPartialObject<ActiveMission>({ isCompetitive });
    Object.assign(useMissionStore.getInitialState(), { activeMission, phase });
    return renderToStaticMarkup(
      <ShownMissionContext value={activeMission}>
        <ConnectionWarning />
        <DisconnectWarning />
      </ShownMissionContext>,
    );
  };
  expect(read(false)).toMatch(/mission fails after.*will fail in/);
  expect(read(true)).toMatch(/do not count.*do not count/);
  expect(read(true)).not.toMatch(/fail/);
  expect(read(false, 'AT_DEPARTURE')).not.toMatch(/mission fails/);
});
