/** Reads the rankings of all players. Each ranking is read only once while the screen is open. */
import { create } from 'zustand';
import { METRICS, type Metric } from './metrics.ts';

interface RankedPlayer {
  readonly rank: number;
  readonly nickname: string | null;
  readonly company_name: string | null;
  readonly company_tag: string | null;
  readonly value: number;
}

interface Board {
  /** True until the server opens the ranking to players. */
  readonly isLocked: boolean;
  readonly rows: readonly RankedPlayer[];
  /** The player's own rank and value. Absent when the player isn't ranked. */
  readonly own?: { readonly rank: number; readonly value: number } | undefined;
}

const locked: Board = { isLocked: true, rows: [] };

interface Leaderboard {
  readonly metric: Metric;
  readonly boards: Readonly<Partial<Record<Metric, Board>>>;
  readonly hasFailed: boolean;
}

const initial: Leaderboard = { metric: 'assets', boards: {}, hasFailed: false };
export const useLeaderboard = create<Leaderboard>(() => initial);

/** Returns the id of the signed-in account, or null when nobody is signed in or the status can't be read. */
const readAccount = async (): Promise<string | null> => {
  const status = await window.authAPI.getStatus().catch(() => null);
  return status?.loggedIn ? (status.google_sub ?? null) : null;
};

const readBoard = async (metric: Metric, account: string | null): Promise<Board> => {
  const { status, data } = await window.leaderboardAPI.get(METRICS[metric].category, account);
  if (status !== 200) throw new Error(`HTTP_STATUS:${status}`);
  const reply = data as { enabled?: unknown; rankings?: readonly RankedPlayer[]; my_rank?: Board['own'] | null };
  return reply.enabled === true ? { isLocked: false, rows: reply.rankings ?? [], own: reply.my_rank ?? undefined } : locked;
};

let account: Promise<string | null> | undefined;
/** The request whose answer the screen waits for. */
let awaited: symbol | null = null;

export const switchLeaderboardMetric = async (metric: Metric): Promise<void> => {
  const request = Symbol(metric);
  awaited = request;
  useLeaderboard.setState({ metric, hasFailed: false });
  if (useLeaderboard.getState().boards[metric]) return;
  account ??= readAccount();
  const board = await account
    .then((googleSub) => readBoard(metric, googleSub))
    .catch((error) => {
      console.warn('[leaderboard]', error);
      return null;
    });
  if (awaited !== request) return;
  if (!board) return useLeaderboard.setState({ hasFailed: true });
  useLeaderboard.setState(({ boards }) => {
    // If the server has locked one ranking, all rankings are locked, including those that were loaded before.
    const known = board.isLocked ? Object.fromEntries(Object.keys(boards).map((each) => [each, locked])) : boards;
    return { boards: { ...known, [metric]: board } };
  });
};

export const resetLeaderboard = (): void => {
  account = undefined;
  awaited = null;
  useLeaderboard.setState(initial, true);
};
