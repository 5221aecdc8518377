import { beforeEach, expect, test, vi } from 'vitest';
import { exampleTelemetry as sample } from '../../rules/flight/testTelemetry.ts';
import type { SimFlightState } from '../../rules/records/simulatorMessages.ts';
import type { HudSimStatus } from '../header/hudSimStatusAndColour.ts';

const crash = { id: 'a', source: 'FLOW', sessionId: 'one', occurredAt: 1 } as const;

const now = Date.UTC(2026, 0, 1);
beforeEach(() => {
  vi.useFakeTimers({ now });
  vi.resetModules();
});

/** Loads a page. The test plays the main process, and sends its messages and answers to the page. */
const loadPage = async () => {
  // The page's listeners and unanswered calls, by their names on the bridge.
  const page = new Map<string, (news?: unknown) => void>();
  const take = (_: object, member: string) =>
    member.startsWith('on')
      ? (listener: () => void) => page.set(member, listener)
      : () => new Promise((resolve) => page.set(member, resolve));
  const tell = (member: string, news?: unknown) => page.get(member)?.(news);

  const { ensureListeners } = await import('./simConnectListeners.ts');
  const { useSimConnectStore } = await import('../state/simConnectStore.ts');
  const { hudSimStatus } = await import('../header/hudSimStatusAndColour.ts');
  vi.stubGlobal('window', {});
  ensureListeners();
  vi.stubGlobal('window', { simAPI: new Proxy({}, { get: take }) });
  ensureListeners();
  return {
    read: useSimConnectStore.getState,
    status: (): HudSimStatus => hudSimStatus(useSimConnectStore.getState()),
    hear: tell,
    answer: async (question: 'getCurrentStatus' | 'getCurrentFlightState', answer: boolean | null | SimFlightState) => {
      tell(question, answer);
      await vi.advanceTimersByTimeAsync(0);
    },
  };
};

test.each<[boolean, boolean | null, HudSimStatus]>([
  [false, null, 'UNKNOWN'],
  [false, false, 'BRIDGE_LOST'],
  [true, null, 'UNKNOWN'],
  [true, false, 'SIM_LOST'],
  [true, true, 'DATA_WAITING'],
])(
  'a new page (backend connected: %s, simulator connected: %s) shows the connection status %s',
  async (isBackendThere, simConnected, status) => {
    const page = await loadPage();
    expect(page.status()).toBe('UNKNOWN');
    if (isBackendThere) page.hear('onBridgeConnected');
    await page.answer('getCurrentStatus', simConnected);
    expect(page.status()).toBe(status);
  },
);

test('during a flight, the connection status on the screen follows the simulator’s events', async () => {
  const page = await loadPage();
  const statuses = (
    [
      ['onBridgeConnected'],
      ['onSimConnected'],
      ['onSimState', 0],
      ['onSimSessionStarted'],
      ['onSimState', 1],
      ['onFlightData', sample],
      ['onFlightData', { ...sample, groundSpeed: 5 }],
      ['onSimPauseEx1', 4],
      ['onSimPauseEx1', 0],
      ['onSimSessionEnded'],
      ['onSimDisconnected'],
      ['onBridgeDisconnected'],
    ] as const
  ).map(([name, news]) => {
    page.hear(name, news);
    return page.status();
  });
  expect(statuses).toEqual([
    'UNKNOWN',
    'DATA_WAITING',
    'WAITING',
    'WAITING',
    'DATA_WAITING',
    'HEALTHY',
    'HEALTHY',
    'PAUSED',
    'HEALTHY',
    'WAITING',
    'SIM_LOST',
    'BRIDGE_LOST',
  ]);
  const received = { ...sample, receivedAt: now, simStateAtReceipt: 1, simSessionActiveAtReceipt: true };
  expect(page.read()).toMatchObject({ flightData: null, simState: null, simSessionActive: null, pauseEx1: 0 });
  expect(page.read().firstFlightReadyData).toMatchObject(received);
  expect(page.read().lastTelemetryEvidence).toMatchObject({ renderer_received_at: now });
});

test('a telemetry sample proves that the backend and the simulator are connected', async () => {
  const page = await loadPage();
  page.hear('onFlightData', sample);
  expect(page.status()).toBe('HEALTHY');
  await page.answer('getCurrentStatus', false);
  expect(page.status()).toBe('HEALTHY');
});

test('the first telemetry sample of a flight counts even if it arrives before the simulator’s state is known', async () => {
  const page = await loadPage();
  page.hear('onFlightData', sample);
  expect(page.read()).toMatchObject({ flightData: { simStateAtReceipt: null }, firstFlightReadyData: null });
  await page.answer('getCurrentFlightState', { simSessionActive: true, simState: 1, crash });
  const { flightData, firstFlightReadyData } = page.read();
  expect(flightData).toMatchObject({ simStateAtReceipt: 1, simSessionActiveAtReceipt: true });
  expect(firstFlightReadyData).toBe(flightData);
  expect(page.read()).toMatchObject({ simState: 1, simSessionActive: true, crash });
});

test.each([
  [{ simSessionActive: true, simState: 0 }, sample],
  [{ simSessionActive: false, simState: 1 }, sample],
  [
    { simSessionActive: true, simState: 1 },
    { ...sample, simRate: 0 },
  ],
])(
  'a telemetry sample doesn’t count while no flight is running in the simulator (state: %j, sample: %j)',
  async (state, data) => {
    const page = await loadPage();
    page.hear('onFlightData', data);
    const before = page.read().flightData;
    await page.answer('getCurrentFlightState', state);
    expect(page.read()).toMatchObject({ ...state, flightData: before, firstFlightReadyData: null });
  },
);

test.each([['onSimState', 1], ['onSimSessionEnded'], ['onSimDisconnected'], ['onBridgeDisconnected']])(
  'if the event %s comes while the page waits for the simulator’s state, the page ignores the outdated answer',
  async (name, news?) => {
    const page = await loadPage();
    page.hear(name, news);
    const before = page.read();
    await page.answer('getCurrentFlightState', { simSessionActive: true, simState: 0, crash });
    expect(page.read()).toBe(before);
  },
);

test('the page remembers a crash until the next flight begins', async () => {
  const page = await loadPage();
  page.hear('onSimCrash', crash);
  page.hear('onSimSessionEnded');
  page.hear('onBridgeDisconnected');
  expect(page.read().crash).toEqual(crash);
  page.hear('onSimSessionStarted');
  expect(page.read().crash).toBeNull();
});
