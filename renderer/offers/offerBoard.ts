/** The offers of the airport where the player stands: taken from the save, drawn anew, refilled. */
import { create } from 'zustand';
import { countBoardSlots } from '../../rules/missions/board.ts';
import {
  type BoardList,
  isFromFuture,
  keepLiveOffers,
  mergeOffers,
  planMissionRefresh,
} from '../../rules/missions/boardRefresh.ts';
import { isMissionCacheContextCurrent, parseStoredAirportMissionCache } from '../../rules/missions/generationContext.ts';
import { isMissionRouteAllowed } from '../../rules/missions/routes.ts';
import type { AirportMissionCache } from '../state/playerState.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { useCatalogue } from '../state/referenceData.ts';
import { drawOffers, isSameBoard, readExclusions, readSurroundings, type Surroundings } from './boardSurroundings.ts';

/** A list that is younger is shown again. */
const REUSE_MS = 12 * 60_000;

const readSavedList = async (icao: string): Promise<AirportMissionCache | null> => {
  const row = await window.gameStateAPI.getAirportMissions(icao);
  return row && { ...parseStoredAirportMissionCache(row.mission_json), generatedAt: row.generated_at };
};

/** What still stands of a list that was made for the same company. */
const keepOffers = (list: AirportMissionCache | undefined | null, { icao, context, input }: Surroundings) =>
  list && isMissionCacheContextCurrent(list.generationContext, context)
    ? keepLiveOffers(list, { now: Date.now() }).filter(({ arrival }) => isMissionRouteAllowed(input.exclusions, icao, arrival))
    : [];

const findReusable = async (surroundings: Surroundings): Promise<BoardList | null> => {
  const { icao, context } = surroundings;
  const { airportMissionCache, restoreAirportMissions } = usePlayerStore.getState();
  const known = airportMissionCache[icao];
  // A list that can't be read is as good as none.
  const list = known ?? (await readSavedList(icao).catch(() => null));
  const now = Date.now();
  if (!list || isFromFuture(list, { now }) || now - Date.parse(list.generatedAt) >= REUSE_MS) return null;
  const missions = keepOffers(list, surroundings);
  if (missions.length === 0) return null;
  if (!known) restoreAirportMissions(icao, missions, list.generatedAt, context);
  return { missions, generatedAt: list.generatedAt };
};

interface OfferBoard {
  /** Null until there is one. */
  readonly list: BoardList | null;
  readonly isGenerating: boolean;
}

type Mode = 'reuse' | 'renew' | 'merge';

export const createOfferBoard = () => {
  const useBoard = create<OfferBoard>(() => ({ list: null, isGenerating: false }));
  /** Where and under what the list was made. */
  let made: Pick<Surroundings, 'icao' | 'context'> | null = null;
  /** A newer run takes over from those before it. */
  let newestRun = 0;

  const show = (surroundings: Surroundings, list: BoardList): void => {
    made = surroundings;
    useBoard.setState({ list });
  };

  const fillBoard = async (mode: Mode, isNewest: () => boolean): Promise<void> => {
    const exclusions = await readExclusions();
    const surroundings = await readSurroundings(exclusions, mode === 'merge');
    if (!surroundings) return;
    const { icao, context, input } = surroundings;
    const reusable = mode === 'reuse' ? await findReusable(surroundings) : null;
    if (!isNewest()) return;
    if (!reusable && mode !== 'merge') useBoard.setState({ list: null });

    const fresh = reusable || exclusions.has(icao.toUpperCase()) ? [] : await drawOffers(surroundings);
    const isStillHere = isSameBoard(surroundings, await readSurroundings(exclusions, false));
    if (!isNewest()) return;
    if (!isStillHere) return fillBoard(reusable ? 'reuse' : 'renew', isNewest);
    if (reusable) return show(surroundings, reusable);
    const { airportMissionCache, setAirportMissions } = usePlayerStore.getState();
    const live = mode === 'merge' ? keepOffers(airportMissionCache[icao], surroundings) : [];
    const missions = mode === 'merge' ? mergeOffers(live, fresh, countBoardSlots(input)) : fresh;
    const generatedAt = new Date().toISOString();
    setAirportMissions(icao, missions, generatedAt, context);
    show(surroundings, { missions, generatedAt });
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
    /** The player has come to an airport. */
    open: () => {
      useBoard.setState({ list: null });
      return generateMissions('reuse');
    },
    /** The player wants other offers. */
    renew: () => generateMissions('renew'),
    /** Draws the offers anew when they were made for another hub, aircraft or dispatcher. */
    follow: async () => {
      const surroundings = await readSurroundings(new Set(), false);
      if (!surroundings || !made || useBoard.getState().isGenerating) return;
      if (!isSameBoard(made, surroundings)) await generateMissions('renew');
    },
    /** Every few seconds. */
    tick: async () => {
      const { list, isGenerating } = useBoard.getState();
      if (isGenerating || !useCatalogue.getState().types) return;
      const { alive, trimmed, action } = planMissionRefresh(list, { now: Date.now() });
      if (trimmed && list && made) {
        useBoard.setState({ list: { ...list, missions: alive } });
        usePlayerStore.getState().setAirportMissions(made.icao, alive, list.generatedAt, made.context);
      }
      if (action !== 'none') await generateMissions(action === 'merge' ? 'merge' : 'renew');
    },
  };
};
