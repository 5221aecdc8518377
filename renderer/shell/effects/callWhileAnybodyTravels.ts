/** Calls a function again and again while any aircraft or crew is on its way. */
import { getAllTransitingAircraft } from '../../../rules/fleet/aircraftMovedWithoutMission.ts';
import { usePlayerStore } from '../../state/playerStore.ts';

const INTERVAL_MS = 10_000;

const doesAnybodyTravel = (): boolean => {
  const { aiActiveMissions, aircraft } = usePlayerStore.getState();
  return aiActiveMissions.length > 0 || getAllTransitingAircraft(aircraft, null).length > 0;
};

/** Calls `call` every ten seconds while anybody travels. Returns the function that stops the calls. */
export const callWhileAnybodyTravels = (call: () => void): (() => void) => {
  let timer: ReturnType<typeof setInterval> | undefined;
  const rest = (): void => {
    clearInterval(timer);
    timer = undefined;
  };
  const follow = (): void => {
    if (!doesAnybodyTravel()) rest();
    else timer ??= setInterval(call, INTERVAL_MS);
  };
  follow();
  const unsubscribe = usePlayerStore.subscribe(follow);
  return () => {
    unsubscribe();
    rest();
  };
};
