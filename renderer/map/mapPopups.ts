/** Holds which popups are open over the world map. Opening a popup closes some of the others. */
import type { Point } from 'maplibre-gl';
import { useEffect } from 'react';
import { create } from 'zustand';

/** The company's flight that was clicked, and the point on the map where its popup opens. */
interface CompanyFlightPopup {
  readonly id: number;
  readonly at: Point;
}

interface MapPopups {
  readonly airport: { readonly icao: string; readonly at: Point } | null;
  /** True while the player is asked to confirm the journey to `airport`. */
  readonly isConfirming: boolean;
  readonly isWithAircraft: boolean;
  /** The hired crew's flight whose popup is open. Its `id` is the id of the mission's database row. */
  readonly crewFlight: CompanyFlightPopup | null;
  /** The flight without a mission whose popup is open. Its `id` is the id of the aircraft. */
  readonly transit: CompanyFlightPopup | null;
  /** The `user_id` of the other player whose flight is shown. */
  readonly liveUser: number | null;
  readonly ownAircraft: 'parked' | 'flown' | null;
}

const nothing: MapPopups = {
  airport: null,
  isConfirming: false,
  isWithAircraft: false,
  crewFlight: null,
  transit: null,
  liveUser: null,
  ownAircraft: null,
};

export const useMapPopups = create<MapPopups>(() => nothing);

const { setState: change } = useMapPopups;

export const showAirport = (icao: string, at: Point): void =>
  change({ airport: { icao, at }, isConfirming: false, isWithAircraft: false });
export const showCrewFlight = (id: number, at: Point): void =>
  change({ crewFlight: { id, at }, transit: null, liveUser: null, ownAircraft: null });
export const showFlightWithoutMission = (id: number, at: Point): void => change({ transit: { id, at }, crewFlight: null });
export const showLiveUser = (liveUser: number): void => change({ liveUser, ownAircraft: null, crewFlight: null });
export const showOwnAircraft = (ownAircraft: 'parked' | 'flown'): void =>
  change({ ownAircraft, airport: null, isConfirming: false, crewFlight: null, liveUser: null });

export const closeAirportPopup = (): void => change({ airport: null, isConfirming: false, isWithAircraft: false });
/**
 * To be called when the player clicks on the map itself. Closes the popups about an airport and a hired crew's flight. `MarkerPopup`
 * closes those of `liveUser` and `ownAircraft`.
 */
export const handleMapClick = (): void => change({ airport: null, isConfirming: false, crewFlight: null });
/**
 * Closes the popup of an aircraft that has left the map. Otherwise the popup would open by itself as soon as the aircraft came
 * back.
 */
export const useClosePopupWhenGone = (popup: 'crewFlight' | 'transit' | 'liveUser' | 'ownAircraft', isGone: boolean): void =>
  useEffect(() => {
    if (isGone) change({ [popup]: null });
  }, [popup, isGone]);

/** Closes all popups. Returns false when none was open. */
export const closeMapPopups = (): boolean => {
  const { isConfirming, isWithAircraft, ...popups } = useMapPopups.getState();
  change(nothing);
  return Object.values(popups).some((popup) => popup !== null);
};
