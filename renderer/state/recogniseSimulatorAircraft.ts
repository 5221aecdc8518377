/**
 * Finds out which aircraft of the catalogue is loaded in the simulator. The page asks the main process only when another aircraft
 * is loaded or the list of installed aircraft changes, and not with every sample.
 */
import { create } from 'zustand';
import type { AircraftMatch } from '../../rules/records/aircraft.ts';
import type { FlightData } from '../../rules/records/simulatorMessages.ts';
import { useSimConnectStore } from './simConnectStore.ts';

export type AircraftIdentity = Pick<FlightData, 'title' | 'atcType' | 'atcModel' | 'liveryName' | 'liveryFolder'>;
export type AircraftRecognition = AircraftMatch & { readonly sourceIdentity: AircraftIdentity };

interface Recognition {
  /**
   * What the main process has found out about the aircraft that is loaded now. Null until something is known about this aircraft.
   */
  readonly result: AircraftRecognition | null;
  /** The `identityKey` of the loaded aircraft, once the main process has answered which aircraft it is. Empty until then. */
  readonly answered: string;
}
export const useRecognisedSimulatorAircraft = create<Recognition>(() => ({ result: null, answered: '' }));

/** The outcome of a request that a newer request has replaced before the answer came. */
export const REPLACED_BY_NEWER_REQUEST = Symbol('superseded');
type Outcome = AircraftRecognition | null | typeof REPLACED_BY_NEWER_REQUEST;

let asked = '';
let current: { readonly outcome: Promise<Outcome>; readonly supersede: () => void } | null = null;

const identityKey = ({ title, atcType, atcModel, liveryName, liveryFolder }: AircraftIdentity): string =>
  JSON.stringify([title, atcType, atcModel, liveryName, liveryFolder]);

const ask = async (identity: AircraftIdentity, known: AircraftRecognition | null): Promise<AircraftRecognition | null> => {
  const { title, atcType, atcModel, liveryName, liveryFolder } = identity;
  try {
    const match = await window.aircraftAPI.matchAtcType(atcType ?? '', title, atcModel ?? '', liveryName, liveryFolder);
    const sourceIdentity = { title, atcType, atcModel, liveryName, liveryFolder };
    return match.notice === 'waiting' ? null : { ...match, sourceIdentity };
  } catch {
    // If the request failed, an earlier match for the same aircraft still holds.
    return known?.matched ? known : null;
  }
};

const request = (identity: AircraftIdentity | null): void => {
  current?.supersede();
  const key = identity ? identityKey(identity) : '';
  if (key !== asked) useRecognisedSimulatorAircraft.setState({ result: null, answered: '' });
  asked = key;
  let supersede = (): void => undefined;
  const superseded = new Promise<typeof REPLACED_BY_NEWER_REQUEST>((resolve) => {
    supersede = () => resolve(REPLACED_BY_NEWER_REQUEST);
  });
  const answer = identity ? ask(identity, useRecognisedSimulatorAircraft.getState().result) : Promise.resolve(null);
  const mine = { outcome: Promise.race([superseded, answer]), supersede };
  current = mine;
  void mine.outcome.then((result) => {
    if (result !== REPLACED_BY_NEWER_REQUEST && current === mine)
      useRecognisedSimulatorAircraft.setState({ result, answered: key });
  });
};

const loadedAircraft = (): AircraftIdentity | null => {
  const { simConnected, flightData } = useSimConnectStore.getState();
  return simConnected && flightData?.title?.trim() ? flightData : null;
};

/** Whether the page is still waiting for the answer that tells which aircraft is loaded. */
export const isRecognitionPending = (): boolean => {
  const identity = loadedAircraft();
  return identity !== null && useRecognisedSimulatorAircraft.getState().answered !== identityKey(identity);
};

let isFollowing = false;

/** Starts to watch which aircraft is loaded in the simulator, until the page is closed. Later calls do nothing. */
export const followSimulatorAircraft = (): void => {
  if (isFollowing || !window.aircraftAPI) return;
  isFollowing = true;
  const follow = (): void => {
    const identity = loadedAircraft();
    if ((identity ? identityKey(identity) : '') !== asked) request(identity);
  };
  useSimConnectStore.subscribe(follow);
  window.aircraftAPI.onIndexUpdated(() => request(loadedAircraft()));
  follow();
};

/**
 * Resolves to what the main process has found out about the loaded aircraft, or to null when nothing is known about it.
 * `REPLACED_BY_NEWER_REQUEST` means that the page has sent a newer request, whose answer counts instead.
 */
export const waitForCurrentAircraft = (): Promise<Outcome> => current?.outcome ?? Promise.resolve(null);
