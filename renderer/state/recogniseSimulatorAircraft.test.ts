import { beforeEach, expect, test, vi } from 'vitest';
import type { ReceivedFlightData } from '../../rules/records/simulatorMessages.ts';

type Match = (...identity: (string | undefined)[]) => Promise<object>;

let announceIndex = (): void => undefined;
const match = vi.fn<Match>();

/**
 * Loads the modules again, as a newly loaded page does, and starts to watch the simulator. Call the returned `board` to load an
 * aircraft into the simulator.
 */
const load = async () => {
  vi.resetModules();
  const onIndexUpdated = (listener: () => void) => {
    announceIndex = listener;
  };
  vi.stubGlobal('window', { aircraftAPI: { matchAtcType: match, onIndexUpdated } });
  const { useSimConnectStore } = await import('./simConnectStore.ts');
  const recognition = await import('./recogniseSimulatorAircraft.ts');
  recognition.followSimulatorAircraft();
  return {
    ...recognition,
    board: (title: string, liveryName = 'Blue') => {
      const flightData = { title, liveryName } as ReceivedFlightData;
      useSimConnectStore.setState({ simConnected: true, flightData });
    },
    shown: () => recognition.useRecognisedSimulatorAircraft.getState().result,
  };
};
beforeEach(() => void match.mockReset());

test("the simulator's aircraft is identified once when it is loaded, and not again with every sample", async () => {
  match.mockResolvedValue({ matched: true, aircraft_id: 'SP002' });
  const { board, shown, waitForCurrentAircraft } = await load();
  board(' ');
  expect(await waitForCurrentAircraft()).toBeNull();
  board('Skyhawk');
  board('Skyhawk');
  expect(await waitForCurrentAircraft()).toMatchObject({ aircraft_id: 'SP002', sourceIdentity: { title: 'Skyhawk' } });
  expect(match).toHaveBeenCalledTimes(1);
  board('Skyhawk', 'Red');
  expect(shown()).toBeNull();
});

test('a late answer about an aircraft that is no longer loaded is ignored', async () => {
  let answerFirst = (_: object): void => undefined;
  match.mockReturnValueOnce(new Promise((resolve) => (answerFirst = resolve)));
  match.mockResolvedValueOnce({ matched: true, aircraft_id: 'AL002' });
  const { board, shown, waitForCurrentAircraft, REPLACED_BY_NEWER_REQUEST } = await load();
  board('Skyhawk');
  const first = waitForCurrentAircraft();
  board('Airliner');
  expect(await first).toBe(REPLACED_BY_NEWER_REQUEST);
  answerFirst({ matched: true, aircraft_id: 'SP002' });
  await vi.waitFor(() => expect(shown()).toMatchObject({ aircraft_id: 'AL002' }));
});

test('when the list of installed aircraft changes, the loaded aircraft is identified again', async () => {
  match.mockResolvedValueOnce({ matched: false, notice: 'scanning' });
  match.mockResolvedValueOnce({ matched: true, aircraft_id: 'SP002' });
  const { board, shown, waitForCurrentAircraft } = await load();
  board('Livery');
  await vi.waitFor(() => expect(shown()).toMatchObject({ notice: 'scanning' }));
  announceIndex();
  expect(shown()).toMatchObject({ notice: 'scanning' });
  await vi.waitFor(() => expect(shown()).toMatchObject({ aircraft_id: 'SP002' }));
  match.mockRejectedValueOnce(new Error('NO_DATABASE'));
  announceIndex();
  expect(await waitForCurrentAircraft()).toMatchObject({ aircraft_id: 'SP002' });
  expect(shown()).toMatchObject({ aircraft_id: 'SP002' });
});
