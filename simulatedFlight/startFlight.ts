/** Starts flights on the running backend from code: `await startFlight({ from: 'RKSI', to: 'RKPC', simRate: 8 })`. */

import { readBackendAddressFile } from './backendAddressFile.ts';
import type { FlightRequest } from './requestsForSimulatedFlight.ts';
import type { SimulatorAndFlightStatus, SimulatorCommand } from './simulator.ts';

interface RunningFlight {
  /** Changes the running flight, for example its speed. Rejects with an error code if the command is invalid. */
  order(command: SimulatorCommand): Promise<SimulatorAndFlightStatus>;
  report(): Promise<SimulatorAndFlightStatus>;
}

/** Returns the backend's address, or null when none has run yet. `home` is the player's home folder. */
export const findBackendAddress = (home?: string): string | null => readBackendAddressFile(home)?.address ?? null;

const ask = async (address: string, path: string, body?: object): Promise<SimulatorAndFlightStatus> => {
  const headers = { authorization: new URL(address).hash.slice(1) };
  const response = await fetch(new URL(path, address), {
    headers,
    ...(body && { method: 'POST', body: JSON.stringify(body) }),
  });
  const answer: unknown = await response.json();
  if (!response.ok) throw new Error(Object(answer).code);
  return answer as SimulatorAndFlightStatus;
};

export const fetchFlightStatus = (address: string): Promise<SimulatorAndFlightStatus> => ask(address, '/flight');

/** Starts a flight, which replaces the current one. Rejects with an error code if the request is invalid. */
export const startFlight = async (request: FlightRequest, address = findBackendAddress()): Promise<RunningFlight> => {
  if (address === null) throw new Error('BACKEND_NOT_RUNNING');
  await ask(address, '/flight', request);
  return { order: (command) => ask(address, '/order', command), report: () => fetchFlightStatus(address) };
};
