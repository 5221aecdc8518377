import { renderToStaticMarkup } from 'react-dom/server';
import { expect, test, vi } from 'vitest';
import type { ActiveMission } from '../../rules/records/mission.ts';
import { loadPage, partly } from '../state/testPage.ts';

test('only a mission that fails without the simulator says so', async () => {
  vi.stubGlobal('localStorage', { getItem: () => '{"language":"en"}' });
  await loadPage(null);
  const { useFlightScreen } = await import('../flight/flightScreen.ts');
  const { ShownMission } = await import('../flight/useShownMission.ts');
  const { DisconnectWarning } = await import('./FlightActions.tsx');
  Object.assign(useFlightScreen.getInitialState(), { disconnectSinceMs: Date.now() });
  const read = (isCompetitive: boolean) =>
    renderToStaticMarkup(
      <ShownMission value={partly<ActiveMission>({ isCompetitive })}>
        <DisconnectWarning />
      </ShownMission>,
    );
  expect(read(false)).toContain('will fail in');
  expect(read(true)).toContain('do not count');
});
