/** Asks the game server for the companies at a hub, and for the popular hubs. Answers for a closed dialog are dropped. */
import { useCallback, useEffect, useRef, useState } from 'react';
import type { ServerReplyData } from '../../../rules/records/server/calls.ts';
import { readAnswerData } from '../../state/serverAnswers.ts';
import { useIsMounted } from '../../widgets/useIsMounted.ts';

type Page = ServerReplyData<'GET /v1/community/hubs/users'>;
type Hubs = ServerReplyData<'GET /v1/community/hubs/popular'>['hubs'];
export type CommunityHubUser = Page['users'][number];
export type LoadingState = 'loading' | 'loaded' | 'error';

/**
 * Returns a function that sends a request, unless one with the same `key` is under way. Drops the answer when the dialog has
 * closed.
 */
const useRequests = () => {
  const running = useRef(new Set<unknown>());
  const isOpen = useIsMounted();
  return useCallback(
    async (key: unknown, ask: () => Promise<() => void>, fail: () => void) => {
      if (running.current.has(key)) return;
      running.current.add(key);
      const show = await ask().catch((error) => {
        console.warn('[hub community]', error);
        return fail;
      });
      running.current.delete(key);
      if (isOpen.current) show();
    },
    [isOpen],
  );
};

export const useHubNeighbours = (hub: string | null) => {
  const [state, setState] = useState<{ readonly loading: LoadingState; readonly cursor: number }>({
    loading: 'loading',
    cursor: 0,
  });
  const [page, setPage] = useState<Page | null>(null);
  const request = useRequests();
  const load = useCallback(
    async (cursor: number) => {
      if (!hub) return setState({ loading: 'loaded', cursor });
      setState({ loading: 'loading', cursor });
      const ask = async () => {
        const found = await readAnswerData(window.v1API.communityHubUsers(hub, cursor));
        return () => {
          setPage((before) => ({
            ...found,
            users: cursor === 0 ? found.users : [...(before?.users ?? []), ...found.users],
          }));
          setState({ loading: 'loaded', cursor });
        };
      };
      await request(cursor, ask, () => setState({ loading: 'error', cursor }));
    },
    [hub, request],
  );
  useEffect(() => void load(0), [load]);
  return { loading: state.loading, page, load, retry: () => void load(state.cursor) };
};

export const usePopularHubs = () => {
  const [loading, setLoading] = useState<LoadingState>('loading');
  const [hubs, setHubs] = useState<Hubs>([]);
  const [names, setNames] = useState<ReadonlyMap<string, string>>(new Map());
  const request = useRequests();
  const load = useCallback(async () => {
    setLoading('loading');
    const ask = async () => {
      const { hubs: found } = await readAnswerData(window.v1API.communityPopularHubs());
      const airports = found.length > 0 ? await window.airportsAPI.getByIcaos(found.map(({ hub_icao }) => hub_icao)) : [];
      return () => {
        setHubs(found);
        setNames(new Map(airports.map(({ icao, name }) => [icao, name])));
        setLoading('loaded');
      };
    };
    await request('popular', ask, () => setLoading('error'));
  }, [request]);
  useEffect(() => void load(), [load]);
  return { loading, hubs, names, load };
};
