/** Holds the player and the company. They are read from the save when this module loads, before there is any screen. */
import { create } from 'zustand';
import type { OwnedAircraft } from './ownedAircraft.ts';
import { createPlayerSetters } from './playerSetters.ts';
import { createPlayerCareerActions } from './playerStoreCareerActions.ts';
import type { PlayerStore } from './playerStoreTypes.ts';
import { createPlayerUpdatesFromServer } from './playerUpdatesFromServer.ts';
import { readSaveAtPageLoad } from './readAndWriteSave.ts';
import { loadFromDb } from './savedPlayer.ts';

export const usePlayerStore = create<PlayerStore>()((...store) => ({
  ...loadFromDb(readSaveAtPageLoad()),
  airportMissionCache: {},
  aiCheckAnchorAt: null,
  economyVersion: null,
  aiActiveMissions: [],
  aiActiveMissionsLoaded: false,
  ...createPlayerSetters(...store),
  ...createPlayerCareerActions(...store),
  ...createPlayerUpdatesFromServer(...store),
}));

export const findAircraft = (id: number | null | undefined): OwnedAircraft | undefined =>
  usePlayerStore.getState().aircraft.find((each) => each.id === id);

export const findAircraftByServerId = (instanceId: string | null): OwnedAircraft | undefined =>
  usePlayerStore.getState().aircraft.find((each) => Boolean(instanceId) && each.server_instance_id === instanceId);

/** Calls `react` when an aircraft is changed, added or removed. Returns the function that stops this. */
export const onFleetChange = (react: () => void): (() => void) =>
  usePlayerStore.subscribe(({ aircraft }, before) => aircraft !== before.aircraft && react());
