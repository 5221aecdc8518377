/** What lies over the world map, and what closes it. */
import type { Point } from 'leaflet';
import { useEffect } from 'react';
import { create } from 'zustand';

/** An aircraft of the company that was clicked, and where. */
interface CompanyFlightPopup {
  readonly id: number;
  readonly at: Point;
}

interface MapPopups {
  readonly airport: { readonly icao: string; readonly at: Point } | null;
  /** The player is asked whether he really wants to travel there. */
  readonly isConfirming: boolean;
  readonly isWithAircraft: boolean;
  /** By the mission's row. */
  readonly crewFlight: CompanyFlightPopup | null;
  /** By the aircraft. */
  readonly transit: CompanyFlightPopup | null;
  /** A `user_id`. */
  readonly liveUser: number | null;
  /** The aircraft that stands somewhere, or the one that the player flies. */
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
export const showTransit = (id: number, at: Point): void => change({ transit: { id, at }, crewFlight: null });
export const showLiveUser = (liveUser: number): void => change({ liveUser, ownAircraft: null, crewFlight: null });
export const showOwnAircraft = (ownAircraft: 'parked' | 'flown'): void =>
  change({ ownAircraft, airport: null, isConfirming: false, crewFlight: null, liveUser: null });

export const closeAirport = (): void => change({ airport: null, isConfirming: false, isWithAircraft: false });
/** A click on the map itself. What follows an aircraft closes with its marker's popup. */
export const clearMap = (): void => change({ airport: null, isConfirming: false, crewFlight: null });
/** What has left the map doesn't open by itself when it comes back. */
export const useClosedWhenGone = (popup: 'crewFlight' | 'transit' | 'liveUser' | 'ownAircraft', isGone: boolean): void =>
  useEffect(() => {
    if (isGone) change({ [popup]: null });
  }, [popup, isGone]);

/** False when nothing was open. */
export const closeMapPopups = (): boolean => {
  const { isConfirming, isWithAircraft, ...popups } = useMapPopups.getState();
  change(nothing);
  return Object.values(popups).some((popup) => popup !== null);
};
