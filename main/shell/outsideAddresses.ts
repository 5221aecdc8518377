/**
 * Outside services that the program asks, or sends the player to. Here alone is decided whether those are the real ones
 * or the local world, which plays all of them at one address of this machine. Functions take what they need as arguments.
 */
import { outsideHosts } from '../../rules/outsideHosts.ts';
import { workerBase } from '../serverLink/serverAddress.ts';

export interface OutsideAddresses {
  /** Of the game server, without a slash at its end. */
  readonly workerBase: string;
  readonly signIn: {
    /** On which the player chooses his account. */
    readonly authorizationPage: string;
    /** Of the game server, to which that page sends the browser. */
    readonly redirectBase: string;
  };
  /** Where this address is asked in truth, and the headers that go along. */
  readonly route: Route;
  /** The first two take a post's text in the query key `text`. */
  readonly socialSites: Readonly<Record<'x' | 'threads' | 'facebook', string>>;
  /** The maps of the local world must not mix with those of the real one. */
  readonly tileCacheName: string;
}

export type Route = (address: string) => { readonly address: string; readonly headers: Readonly<Record<string, string>> };

const socialSites = {
  x: 'https://x.com/intent/tweet',
  threads: 'https://www.threads.com/intent/post',
  facebook: 'https://www.facebook.com/',
};

const AUTHORIZATION_PAGE = 'https://accounts.google.com/o/oauth2/v2/auth';

const isPlayed = (host: string): boolean =>
  Object.values(outsideHosts).some((name) => host === name || host.endsWith(`.${name}`));

const goStraight: Route = (address) => ({ address, headers: {} });

const routeInto =
  (world: string): Route =>
  (address) => {
    const { host, pathname, search } = new URL(address);
    if (!isPlayed(host)) return goStraight(address);
    // Maps name their tiles by the host that the page knows.
    return { address: world + pathname + search, headers: { 'x-forwarded-host': host } };
  };

/** `WL_DEV_WORLD_URL` names the local world; `WL_DEV_WORKER_URL` another game server. A packaged game heeds neither. */
export const findOutsideAddresses = (packaged: boolean, env: Readonly<Record<string, string | undefined>>): OutsideAddresses => {
  const world = packaged ? '' : (env.WL_DEV_WORLD_URL ?? '').trim().replace(/\/+$/, '');
  return {
    workerBase: workerBase(packaged, { WL_DEV_WORKER_URL: env.WL_DEV_WORKER_URL || world }),
    signIn: world
      ? { authorizationPage: `${world}/auth/google/authorize`, redirectBase: world }
      : // The sign-in service knows no other game server.
        { authorizationPage: AUTHORIZATION_PAGE, redirectBase: workerBase(true, {}) },
    route: world ? routeInto(world) : goStraight,
    socialSites,
    tileCacheName: world ? 'tileCache-local' : 'tileCache',
  };
};
