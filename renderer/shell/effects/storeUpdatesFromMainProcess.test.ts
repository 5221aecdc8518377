import { expect, test, vi } from 'vitest';
import { loadPage } from '../../state/testStoresFilledFromSave.ts';

const crewOnItsWay = { id: 1, status: 'ACTIVE', elapsed_sec: 0, total_sec: 7200 };

const projection = (sequence: number, currentAirportIcao: string, aiMissions: readonly object[] = []) => ({
  epoch: 'A',
  sequence,
  currentAirportIcao,
  assignedAircraftId: null,
  aircraft: [],
  employees: [],
  aiMissions,
});

test('the page requests new movement data only after its previous request has been answered', async () => {
  vi.useFakeTimers();
  const log = vi.spyOn(console, 'error').mockReturnValue();
  const answers: ((answer: unknown) => void)[] = [];
  const getMovementProjectionAsync = () => new Promise((resolve) => answers.push(resolve));
  const { usePlayerStore } = await loadPage(null, { getMovementProjectionAsync });
  const { followMovements } = await import('./storeUpdatesFromMainProcess.ts');
  const airportAfter = async (answer: unknown) => {
    answers.at(-1)?.(answer);
    await vi.advanceTimersByTimeAsync(0);
    return usePlayerStore.getState().currentAirportIcao;
  };
  const stop = followMovements();
  await vi.advanceTimersByTimeAsync(30_000);
  expect(answers).toHaveLength(1);
  expect(await airportAfter(projection(1, 'RJTT', [crewOnItsWay]))).toBe('RJTT');
  await vi.advanceTimersByTimeAsync(10_000);
  expect(answers).toHaveLength(2);
  expect(await airportAfter(Promise.reject(new Error('WINDOW_CLOSED')))).toBe('RJTT');
  expect(log).toHaveBeenCalledOnce();
  await vi.advanceTimersByTimeAsync(10_000);
  stop();
  expect(await airportAfter(projection(2, 'RKPC'))).toBe('RJTT');
  await vi.advanceTimersByTimeAsync(60_000);
  expect(answers).toHaveLength(3);
});

test("the page's stores follow the news from the main process until `stop` is called", async () => {
  const listeners = new Map<string, (news: unknown) => void>();
  const members = [
    'onAuthorityState',
    'onServerAvailability',
    'onPendingSettlementCount',
    'onPendingRequests',
    'onAircraftInstanceMap',
    'onMovementProjection',
    'onMaintenanceSynced',
    'onLeaseReturned',
  ];
  const subscribe = (member: string) => (listener: unknown) => {
    listeners.set(member, listener as (news: unknown) => void);
    return () => listeners.delete(member);
  };
  const { usePlayerStore, replaceSave } = await loadPage(null, {
    ...Object.fromEntries(members.map((member) => [member, subscribe(member)])),
    getServerAvailability: () => Promise.reject(new Error('OFFLINE')),
    getPendingSettlementCount: async () => 3,
    pendingRequests: async () => [],
  });
  const { followMainProcess } = await import('./storeUpdatesFromMainProcess.ts');
  const { useAuthorityStore, usePendingSettlementStore, useServerAvailabilityStore } = await import(
    '../../state/serverAndSimulatorStatus.ts'
  );
  const stop = followMainProcess();
  await vi.waitFor(() => expect(usePendingSettlementStore.getState().count).toBe(3));
  listeners.get('onAuthorityState')?.({ phase: 'READY' });
  listeners.get('onServerAvailability')?.({ status: 'offline' });
  listeners.get('onMovementProjection')?.(projection(1, 'RKPC'));
  expect(useAuthorityStore.getState().status.phase).toBe('READY');
  expect(useServerAvailabilityStore.getState().availability.status).toBe('offline');
  expect(usePlayerStore.getState().currentAirportIcao).toBe('RKPC');
  replaceSave({ hubs: ['RJTT'] });
  listeners.get('onLeaseReturned')?.({});
  expect(usePlayerStore.getState().hubIcaos).toEqual(['RJTT']);
  stop();
  expect(listeners.size).toBe(0);
});
