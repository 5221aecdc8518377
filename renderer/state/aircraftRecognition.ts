/** Which aircraft of the catalogue flies in the simulator. Asked once for the whole page, whenever another one is loaded. */
import { create } from 'zustand';
import type { AircraftMatch } from '../../rules/records/aircraft.ts';
import type { FlightData } from '../../rules/records/telemetry.ts';
import { useSimConnectStore } from './simConnectStore.ts';

export type AircraftIdentity = Pick<FlightData, 'title' | 'atcType' | 'atcModel' | 'liveryName' | 'liveryFolder'>;
export type AircraftRecognition = AircraftMatch & { readonly sourceIdentity: AircraftIdentity };

interface Recognition {
  /** Null while nothing is known of the aircraft that is loaded now. */
  readonly result: AircraftRecognition | null;
  /** Whose answer it is, also when that says nothing. Empty for nobody's. */
  readonly answered: string;
}
export const useAircraftRecognition = create<Recognition>(() => ({ result: null, answered: '' }));

/** The aircraft was changed while its answer was awaited. */
export const SUPERSEDED = Symbol('superseded');
type Outcome = AircraftRecognition | null | typeof SUPERSEDED;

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
    // It hasn't become another aircraft by that.
    return known?.matched ? known : null;
  }
};

const request = (identity: AircraftIdentity | null): void => {
  current?.supersede();
  const key = identity ? identityKey(identity) : '';
  if (key !== asked) useAircraftRecognition.setState({ result: null, answered: '' });
  asked = key;
  let supersede = (): void => undefined;
  const superseded = new Promise<typeof SUPERSEDED>((resolve) => {
    supersede = () => resolve(SUPERSEDED);
  });
  const answer = identity ? ask(identity, useAircraftRecognition.getState().result) : Promise.resolve(null);
  const mine = { outcome: Promise.race([superseded, answer]), supersede };
  current = mine;
  void mine.outcome.then((result) => {
    if (result !== SUPERSEDED && current === mine) useAircraftRecognition.setState({ result, answered: key });
  });
};

const loadedAircraft = (): AircraftIdentity | null => {
  const { simConnected, flightData } = useSimConnectStore.getState();
  return simConnected && flightData?.title?.trim() ? flightData : null;
};

/** The answer about the aircraft that is loaded now is still on its way. */
export const isAircraftAwaited = (): boolean => {
  const identity = loadedAircraft();
  return identity !== null && useAircraftRecognition.getState().answered !== identityKey(identity);
};

let isFollowing = false;

/** Does its work once, for as long as the page lives. */
export const followAircraft = (): void => {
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

/** What the aircraft turns out to be that is loaded now. */
export const waitForCurrentAircraft = (): Promise<Outcome> => current?.outcome ?? Promise.resolve(null);
