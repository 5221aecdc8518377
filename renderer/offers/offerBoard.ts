/** Holds the offers of the player's airport: loads them from the save, creates new ones, and replaces those that expire. */
import { create } from 'zustand';
import {
  isOfferListFromFuture,
  mergeOffers,
  type OfferList,
  planMissionRefresh,
  removeExpiredAndDuplicateOffers,
} from '../../rules/missions/boardRefresh.ts';
import { isMissionRouteAllowed } from '../../rules/missions/forbiddenRoutesAndVisitedAirports.ts';
import { countBoardSlots } from '../../rules/missions/missionBoardOffers.ts';
import { isMissionCacheContextCurrent, parseStoredAirportMissionCache } from '../../rules/missions/storedOfferListValidity.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import type { AirportMissionCache } from '../state/playerStoreTypes.ts';
import { useAircraftCatalogue } from '../state/referenceData.ts';
import {
  createRandomOffers,
  isSameBoard,
  type OfferGenerationInput,
  readExcludedAirports,
  readOfferGenerationInput,
} from './offerGenerationInput.ts';

/** When the player returns to an airport, its earlier list of offers is shown again only if the list is younger than this. */
const REUSE_MS = 12 * 60_000;

const readSavedList = async (icao: string): Promise<AirportMissionCache | null> => {
  const row = await window.gameStateAPI.getAirportMissions(icao);
  return row && { ...parseStoredAirportMissionCache(row.mission_json), generatedAt: row.generated_at };
};

/** Returns the offers of the list that are still valid: none if it was made for another hub, aircraft or dispatcher. */
const keepOffers = (list: AirportMissionCache | undefined | null, { icao, context, input }: OfferGenerationInput) =>
  list && isMissionCacheContextCurrent(list.generationContext, context)
    ? removeExpiredAndDuplicateOffers(list, { now: Date.now() }).filter(({ arrival }) =>
        isMissionRouteAllowed(input.exclusions, icao, arrival),
      )
    : [];

const findReusable = async (basis: OfferGenerationInput): Promise<OfferList | null> => {
  const { icao, context } = basis;
  const { airportMissionCache, restoreAirportMissions } = usePlayerStore.getState();
  const known = airportMissionCache[icao];
  // A list that can't be read counts as missing.
  const list = known ?? (await readSavedList(icao).catch(() => null));
  const now = Date.now();
  if (!list || isOfferListFromFuture(list, { now }) || now - Date.parse(list.generatedAt) >= REUSE_MS) return null;
  const missions = keepOffers(list, basis);
  if (missions.length === 0) return null;
  if (!known) restoreAirportMissions(icao, missions, list.generatedAt, context);
  return { missions, generatedAt: list.generatedAt };
};

interface OfferBoard {
  /** Null until the offers are loaded or created. */
  readonly list: OfferList | null;
  readonly isGenerating: boolean;
}

type Mode = 'reuse' | 'renew' | 'merge';

export const createOfferBoardStore = () => {
  const useBoard = create<OfferBoard>(() => ({ list: null, isGenerating: false }));
  /** The airport, the aircraft and the dispatcher that the current list was made for. */
  let made: Pick<OfferGenerationInput, 'icao' | 'context'> | null = null;
  /** The number of the latest search for offers. Earlier searches that are still under way no longer change the board. */
  let newestRun = 0;

  const show = (basis: OfferGenerationInput, list: OfferList): void => {
    made = basis;
    useBoard.setState({ list });
  };

  const fillBoard = async (mode: Mode, isNewest: () => boolean): Promise<void> => {
    const exclusions = await readExcludedAirports();
    const basis = await readOfferGenerationInput(exclusions, mode === 'merge');
    if (!basis) return;
    // A list that was made for another aircraft or dispatcher is replaced. Offers that join a list appear one after the other, so
    // the board would be empty at first.
    if (mode === 'merge' && !isSameBoard(basis, made)) return fillBoard('renew', isNewest);
    const { icao, context, input } = basis;
    const reusable = mode === 'reuse' ? await findReusable(basis) : null;
    if (!isNewest()) return;
    if (!reusable && mode !== 'merge') useBoard.setState({ list: null });

    const fresh = reusable || exclusions.has(icao.toUpperCase()) ? [] : await createRandomOffers(basis);
    const isStillHere = isSameBoard(basis, await readOfferGenerationInput(exclusions, false));
    if (!isNewest()) return;
    if (!isStillHere) return fillBoard(reusable ? 'reuse' : 'renew', isNewest);
    if (reusable) return show(basis, reusable);
    const { airportMissionCache, setAirportMissions } = usePlayerStore.getState();
    const live = mode === 'merge' ? keepOffers(airportMissionCache[icao], basis) : [];
    const missions = mode === 'merge' ? mergeOffers(live, fresh, countBoardSlots(input)) : fresh;
    const generatedAt = new Date().toISOString();
    setAirportMissions(icao, missions, generatedAt, context);
    show(basis, { missions, generatedAt });
  };

  const generateMissions = async (mode: Mode): Promise<void> => {
    newestRun += 1;
    const ownRun = newestRun;
    const isNewest = () => ownRun === newestRun;
    useBoard.setState({ isGenerating: true });
    try {
      await fillBoard(mode, isNewest);
    } catch (error) {
      console.error('[generateMissions] error:', error);
    }
    if (isNewest()) useBoard.setState({ isGenerating: false });
  };

  return {
    useBoard,
    /** Shows the airport's saved offers, or creates new ones. To be called when the player has come to an airport. */
    open: () => {
      useBoard.setState({ list: null });
      return generateMissions('reuse');
    },
    /** To be called when the player asks for other offers. */
    renew: () => generateMissions('renew'),
    /** Creates new offers when the current ones were made for another hub, aircraft or dispatcher. */
    follow: async () => {
      const basis = await readOfferGenerationInput(new Set(), false);
      if (!basis || !made || useBoard.getState().isGenerating) return;
      if (!isSameBoard(made, basis)) await generateMissions('renew');
    },
    /** To be called regularly. Removes expired offers, and creates new ones when they are due. */
    tick: async () => {
      const { list, isGenerating } = useBoard.getState();
      if (isGenerating || !useAircraftCatalogue.getState().types) return;
      const { alive, trimmed, action } = planMissionRefresh(list, { now: Date.now() });
      if (trimmed && list && made) {
        useBoard.setState({ list: { ...list, missions: alive } });
        usePlayerStore.getState().setAirportMissions(made.icao, alive, list.generatedAt, made.context);
      }
      if (action !== 'none') await generateMissions(action === 'merge' ? 'merge' : 'renew');
    },
  };
};
