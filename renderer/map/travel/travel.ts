/** The player goes to another airport without flying there: the server takes the money and moves him. */
import { create } from 'zustand';
import type { ServerReplyData } from '../../../rules/records/server/calls.ts';
import { isTravelLocked, useMissionStore } from '../../state/missionStore.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { useAirports } from '../../state/referenceData.ts';
import { doneOrReason, takeOver } from '../../state/serverAnswers.ts';
import { economyEnabled, useAuthorityStore } from '../../state/statusStores.ts';
import { t } from '../../texts/texts.ts';
import { closeAirport, useMapPopups } from '../mapPopups.ts';

interface Travel {
  readonly isPending: boolean;
  /** Why the player is still where he was: a button that did nothing would leave him puzzled. */
  readonly error: string | null;
  /** The name of the airport to which the player has moved, or that he can't go there. Fades after a while. */
  readonly news: { readonly movedTo: string } | 'blocked' | null;
}

const atRest: Travel = { isPending: false, error: null, news: null };
export const useTravel = create<Travel>(() => atRest);

/** Nothing of it lasts until the map is opened again. */
export const forgetTravel = (): void => useTravel.setState({ error: null, news: null });

const NEWS_MS = 3000;
let fading: ReturnType<typeof setTimeout> | undefined;

export const tellTraveller = (news: Travel['news']): void => {
  clearTimeout(fading);
  useTravel.setState({ news });
  fading = setTimeout(() => useTravel.setState({ news: null }), NEWS_MS);
};

export const receiveJourney = (data: ServerReplyData<'POST /v1/operations/travel'>): void => {
  const { to_icao } = data.travel;
  takeOver(data);
  // He may be looking at another one by now.
  if (useMapPopups.getState().airport?.icao === to_icao) closeAirport();
  tellTraveller({ movedTo: useAirports.getState()[to_icao]?.name ?? to_icao });
};

/** With the aircraft that has this local id, or alone. */
export const handleMove = async (aircraftId: number | null): Promise<void> => {
  const { airport } = useMapPopups.getState();
  const isOpen = economyEnabled(useAuthorityStore.getState().status) && !isTravelLocked(useMissionStore.getState());
  if (!airport || !isOpen || useTravel.getState().isPending) return;
  const { icao } = airport;
  useTravel.setState({ isPending: true, error: null });
  const journey = window.v1API.travel(usePlayerStore.getState().currentAirportIcao, icao, aircraftId);
  const error = await doneOrReason(journey, receiveJourney, () => t('map_move_failed'));
  useTravel.setState({ isPending: false, error });
};
