/** Sets single values of the player and the company, and saves those that the page is allowed to change. */
import type { StateCreator } from 'zustand';
import type { OwnedAircraft } from './ownedAircraft.ts';
import type { PlayerSetters, PlayerStore } from './playerStoreTypes.ts';
import { readSave, saveUser, writeSave } from './readAndWriteSave.ts';
import { loadFromDb } from './savedPlayer.ts';

export const createPlayerSetters: StateCreator<PlayerStore, [], [], PlayerSetters> = (set, get) => {
  // Changes the aircraft in the store only. The other aircraft keep their objects, but the array
  // is new even when no aircraft has this id.
  const patchAircraft = (id: number, columns: Partial<OwnedAircraft>) =>
    set(({ aircraft }) => ({ aircraft: aircraft.map((each) => (each.id === id ? { ...each, ...columns } : each)) }));
  // Changes the store first, then writes the same columns to the save. Only the id and the changed
  // columns are handed over, not the whole aircraft.
  const saveAircraft = (id: number, columns: Partial<OwnedAircraft>) => {
    patchAircraft(id, columns);
    writeSave((save) => save.upsertAircraft({ id, ...columns }));
  };

  return {
    setCompanyTag: (companyTag) => {
      set({ companyTag });
      saveUser({ company_tag: companyTag });
    },
    setCurrentAirport: (currentAirportIcao) => {
      set({ currentAirportIcao });
      saveUser({ current_airport_icao: currentAirportIcao });
    },
    setSimbriefId: (id) => {
      // Trimmed once, so that the store and the save hold the same text.
      const simbriefId = id.trim();
      set({ simbriefId });
      saveUser({ simbrief_id: simbriefId });
    },
    setTutorialStep: (tutorialStep) => {
      set({ tutorialStep });
      saveUser({ tutorial_step: tutorialStep });
    },
    reloadFromDb: () => {
      const saved = readSave();
      // If the save can't be read, the page keeps the company that it shows. Otherwise `loadFromDb` would replace the company
      // with default values, which would be saved next.
      if (saved) set(loadFromDb(saved));
    },

    // The default time is taken anew at each call, and the same value goes into the store and the
    // save. An omitted context leaves the key out of the entry, whereas null is kept as null.
    setAirportMissions: (icao, missions, generatedAt = new Date().toISOString(), generationContext) => {
      const entry = { generatedAt, missions, ...(generationContext !== undefined && { generationContext }) };
      set(({ airportMissionCache }) => ({ airportMissionCache: { ...airportMissionCache, [icao]: entry } }));
      writeSave((save) => save.setAirportMissions(icao, missions, generatedAt, generationContext));
    },
    // Replaces the airport's entry in the store without writing to the save, which is where these
    // offers come from.
    restoreAirportMissions: (icao, missions, generatedAt, generationContext) => {
      const entry = { generatedAt, missions, generationContext };
      set(({ airportMissionCache }) => ({ airportMissionCache: { ...airportMissionCache, [icao]: entry } }));
    },
    // A hub that is already listed is neither added nor saved again. A new one goes to the end, so
    // the first hub keeps its place: `['RKPU']` with `RKSI` becomes `['RKPU', 'RKSI']`. The map
    // code relies on this order, as it passes `hubIcaos[0]` on when it looks for aircraft in
    // transit.
    setHubIcao: (icao) => {
      const { hubIcaos } = get();
      if (hubIcaos.includes(icao)) return;
      set({ hubIcaos: [...hubIcaos, icao] });
      writeSave((save) => save.setHub(icao));
    },

    patchAircraft,
    patchAircraftRegistration: (id, registration, reg_country, reg_date) =>
      saveAircraft(id, { registration, reg_country, reg_date }),
    initAircraftLife: (id, weeks) => saveAircraft(id, { remaining_life_base: weeks }),
    // The service life in hours belongs to the server, so the page never saves it.
    initAircraftLifeHours: (id, hours) => patchAircraft(id, { remaining_life_hours: hours, max_life_hours: hours }),
    setHubVisited: (id, hub_visited) => saveAircraft(id, { hub_visited }),
    setHubMoveEta: (id, hub_move_eta) => saveAircraft(id, { hub_move_eta }),

    setAiCheckAnchorAt: (aiCheckAnchorAt) => set({ aiCheckAnchorAt }),
    // A function is called with the list as it is at the moment of the change, so a caller can add
    // or remove missions without reading the store first. An array replaces the whole list.
    // Neither form is saved from here.
    setAiActiveMissions: (missions) =>
      set(({ aiActiveMissions }) => ({
        aiActiveMissions: typeof missions === 'function' ? missions(aiActiveMissions) : missions,
      })),
  };
};
