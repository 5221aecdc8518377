/** Keeps the offers at the player's airport up to date, even while another screen hides the board. */
import { useEffect, useState } from 'react';
import { getDispatcherSkillVal } from '../../rules/missions/bestDispatcherForMission.ts';
import { drawWhileSeen } from '../attention.ts';
import { combineCleanups } from '../combineCleanups.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { loadAircraftCatalogue, loadAirports, useAircraftCatalogue, useAirports } from '../state/referenceData.ts';
import { callEachMinute } from '../time/callEachMinute.ts';
import { getUtcNow } from '../time/utcTime.ts';
import { fetchBoardMetars } from '../weather/fetchMissionBoardMetars.ts';
import { useCompanyDispatcher } from './companyDispatcher.ts';
import { createOfferBoardStore } from './offerBoard.ts';

const SEEN_TICK_MS = 10_000;

/** Loads the weather reports for both ends of every offer, which the offers' badges show. */
const useBoardWeather = (icaos: readonly string[]) => {
  const [isLoading, setIsLoading] = useState(false);
  const [fetchedAt, setFetchedAt] = useState<number | null>(null);
  const airports = icaos.join();
  useEffect(() => {
    let isOver = false;
    const load = async () => {
      const codes = airports.split(',');
      await loadAirports(codes);
      const now = getUtcNow();
      const known = useAirports.getState();
      await fetchBoardMetars(codes, Object.fromEntries(codes.map((icao) => [icao, known[icao] ?? undefined])), now);
      if (!isOver) setFetchedAt(now);
    };
    setIsLoading(true);
    load()
      .catch((error) => console.warn('[offers] no weather:', error))
      .finally(() => isOver || setIsLoading(false));
    return () => {
      isOver = true;
    };
  }, [airports]);
  return { isLoading, fetchedAt };
};

/** Counts how often the player has asked for other offers today, at this airport. */
const useRefreshes = (icao: string) => {
  const [used, setUsed] = useState({ icao, day: '', count: 0 });
  const { best, isEffective } = useCompanyDispatcher();
  // At another airport the count begins again.
  if (used.icao !== icao) setUsed({ icao, day: '', count: 0 });
  const skill = isEffective ? getDispatcherSkillVal(best, 'D04') : 0;
  const day = new Date().toISOString().slice(0, 10);
  const count = used.day === day ? used.count : 0;
  return { count, max: skill > 0 ? Math.round(skill) : 1, use: () => setUsed({ icao, day, count: count + 1 }) };
};

export const useOfferBoard = (isActive: boolean) => {
  const icao = usePlayerStore((player) => player.currentAirportIcao);
  const hubIcaos = usePlayerStore((player) => player.hubIcaos);
  const assignedAircraftId = usePlayerStore((player) => player.assignedAircraftId);
  const { best, isEffective } = useCompanyDispatcher();
  const hasCatalogue = useAircraftCatalogue(({ types }) => types !== null);
  const [board] = useState(createOfferBoardStore);
  const { list, isGenerating } = board.useBoard();
  const [now, setNow] = useState(Date.now);

  useEffect(() => void loadAircraftCatalogue(), []);
  // biome-ignore lint/correctness/useExhaustiveDependencies: `icao` only decides when the board is opened again
  useEffect(() => {
    if (hasCatalogue) void board.open();
  }, [board, hasCatalogue, icao]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the offers must fit all these values
  useEffect(() => {
    if (isActive) void board.follow();
  }, [board, isActive, hubIcaos, assignedAircraftId, best, isEffective]);
  useEffect(() => {
    const tick = () => void board.tick();
    // Offers expire and are replaced while another screen is open, too.
    if (!isActive) return callEachMinute(tick);
    const draw = () => {
      setNow(Date.now());
      tick();
    };
    return combineCleanups([drawWhileSeen(SEEN_TICK_MS, draw), callEachMinute(tick)]);
  }, [board, isActive]);
  // Offers that are newer than `now` aren't shown, so `now` is set again for each new list.
  // biome-ignore lint/correctness/useExhaustiveDependencies: `list` only decides when the time is read
  useEffect(() => setNow(Date.now()), [list]);

  const weather = useBoardWeather([icao, ...new Set(list?.missions.map(({ arrival }) => arrival))]);
  const { use, ...refreshes } = useRefreshes(icao);
  const refresh = () => {
    use();
    void board.renew();
  };
  return { icao, list, isGenerating, now, weather, refreshes, refresh };
};
