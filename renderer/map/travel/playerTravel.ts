/** Moves the player to another airport without a flight. The server charges for the journey. */
import { create } from 'zustand';
import type { ServerReplyData } from '../../../rules/records/server/calls.ts';
import { isTravelLocked, useMissionStore } from '../../state/missionStore.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { useAirports } from '../../state/referenceData.ts';
import { economyEnabled, useAuthorityStore } from '../../state/serverAndSimulatorStatus.ts';
import { applyServerAnswer, settleAndExplainFailure } from '../../state/serverAnswers.ts';
import { t } from '../../texts/texts.ts';
import { closeAirportPopup, useMapPopups } from '../mapPopups.ts';

interface Travel {
  readonly isPending: boolean;
  /** The text that tells why the last journey failed. */
  readonly error: string | null;
  /**
   * The name of the airport to which the player has moved, or "blocked" when the player can't go there. Cleared after `NEWS_MS`.
   */
  readonly news: { readonly movedTo: string } | 'blocked' | null;
}

const atRest: Travel = { isPending: false, error: null, news: null };
export const useTravel = create<Travel>(() => atRest);

/** Clears the messages of the last journey, which must not be seen when the map is opened again. */
export const clearTravelMessages = (): void => useTravel.setState({ error: null, news: null });

const NEWS_MS = 3000;
let fading: ReturnType<typeof setTimeout> | undefined;

export const showTravelMessage = (news: Travel['news']): void => {
  clearTimeout(fading);
  useTravel.setState({ news });
  fading = setTimeout(() => useTravel.setState({ news: null }), NEWS_MS);
};

export const receiveJourneyAnswer = (data: ServerReplyData<'POST /v1/operations/travel'>): void => {
  const { to_icao } = data.travel;
  applyServerAnswer(data);
  // If the player has opened another airport meanwhile, its popup stays open.
  if (useMapPopups.getState().airport?.icao === to_icao) closeAirportPopup();
  showTravelMessage({ movedTo: useAirports.getState()[to_icao]?.name ?? to_icao });
};

/**
 * Moves the player to the chosen airport. `aircraftId` is the id, in this save, of the aircraft that moves along. Null when the
 * player travels alone.
 */
export const handleMove = async (aircraftId: number | null): Promise<void> => {
  const { airport } = useMapPopups.getState();
  const isOpen = economyEnabled(useAuthorityStore.getState().status) && !isTravelLocked(useMissionStore.getState());
  if (!airport || !isOpen || useTravel.getState().isPending) return;
  const { icao } = airport;
  useTravel.setState({ isPending: true, error: null });
  const journey = window.v1API.travel(usePlayerStore.getState().currentAirportIcao, icao, aircraftId);
  const error = await settleAndExplainFailure(journey, receiveJourneyAnswer, () => t('map_move_failed'));
  useTravel.setState({ isPending: false, error });
};
