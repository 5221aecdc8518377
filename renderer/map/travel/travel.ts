/** The player goes to another airport without flying there: the server takes the money and moves him. */
import { create } from 'zustand';
import { isMissionTravelLocked } from '../../../rules/flight/flightState.ts';
import { useAirports } from '../../offers/referenceData.ts';
import { useMissionStore } from '../../state/missionStore.ts';
import { refreshMovementProjection } from '../../state/movementProjection.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { economyEnabled, useAuthorityStore } from '../../state/statusStores.ts';
import { closeAirport, useMapPopups } from '../mapPopups.ts';

interface Travel {
  readonly isPending: boolean;
  readonly hasFailed: boolean;
  /** The name of the airport to which the player has moved, or that he can't go there. Fades after a while. */
  readonly news: { readonly movedTo: string } | 'blocked' | null;
}

const atRest: Travel = { isPending: false, hasFailed: false, news: null };
export const useTravel = create<Travel>(() => atRest);

/** Nothing of it lasts until the map is opened again. */
export const forgetTravel = (): void => useTravel.setState({ hasFailed: false, news: null });

const NEWS_MS = 3000;
let fading: ReturnType<typeof setTimeout> | undefined;

export const tellTraveller = (news: Travel['news']): void => {
  clearTimeout(fading);
  useTravel.setState({ news });
  fading = setTimeout(() => useTravel.setState({ news: null }), NEWS_MS);
};

/** Whether the player was moved. */
const travel = async (from: string, to: string, aircraftId: number | null): Promise<boolean> => {
  const answer = await window.v1API.travel(from, to, aircraftId);
  if (!answer.ok) return false;
  usePlayerStore.getState().applyServerEconomy(answer.data.economy);
  refreshMovementProjection();
  return true;
};

/** With the aircraft that has this local id, or alone. */
export const handleMove = async (aircraftId: number | null): Promise<void> => {
  const { airport } = useMapPopups.getState();
  const { activeMission, phase } = useMissionStore.getState();
  const isOpen = economyEnabled(useAuthorityStore.getState().status) && !isMissionTravelLocked(activeMission, phase);
  if (!airport || !isOpen || useTravel.getState().isPending) return;
  const { icao } = airport;
  useTravel.setState({ isPending: true, hasFailed: false });
  const hasMoved = await travel(usePlayerStore.getState().currentAirportIcao, icao, aircraftId).catch((error) => {
    console.error('[travel]', error);
    return false;
  });
  useTravel.setState({ isPending: false, hasFailed: !hasMoved });
  if (!hasMoved) return;
  closeAirport();
  tellTraveller({ movedTo: useAirports.getState()[icao]?.name ?? icao });
};
