/**
 * Decides whether the program uses the real outside services or the local world, which imitates all of them at one address of
 * this computer. Only this file decides that: functions take the addresses that they need as arguments.
 */
import { outsideHosts } from '../../rules/outsideHosts.ts';
import { workerBase } from '../serverLink/gameServerBaseAddress.ts';

export interface WebServiceAddresses {
  /** The address of the game server, without a slash at its end. */
  readonly workerBase: string;
  readonly signIn: {
    /** The page on which the player chooses an account. */
    readonly authorizationPage: string;
    /** The address of the game server, to which the authorization page sends the browser back. */
    readonly redirectBase: string;
  };
  /** Returns the address and headers with which a request is really sent: to the outside service, or to its local imitation. */
  readonly route: ResolveAddress;
  /** The pages for writing a post about the game. `x` and `threads` take the post's text in the query key `text`. */
  readonly socialSites: Readonly<Record<'x' | 'threads' | 'facebook', string>>;
  /**
   * The name of the folder for downloaded maps. Maps from the developers' local world have their own folder, so that they don't
   * mix with the real ones.
   */
  readonly tileCacheName: string;
}

export type ResolveAddress = (address: string) => {
  readonly address: string;
  readonly headers: Readonly<Record<string, string>>;
};

const socialSites = {
  x: 'https://x.com/intent/tweet',
  threads: 'https://www.threads.com/intent/post',
  facebook: 'https://www.facebook.com/',
};

const AUTHORIZATION_PAGE = 'https://accounts.google.com/o/oauth2/v2/auth';

const isPlayed = (host: string): boolean =>
  Object.values(outsideHosts).some((name) => host === name || host.endsWith(`.${name}`));

const goStraight: ResolveAddress = (address) => ({ address, headers: {} });

const routeInto =
  (world: string): ResolveAddress =>
  (address) => {
    const { host, pathname, search } = new URL(address);
    if (!isPlayed(host)) return goStraight(address);
    // This header tells the local world which host it has to imitate. The imitated maps need that name, because they link to
    // tiles on that host.
    return { address: world + pathname + search, headers: { 'x-forwarded-host': host } };
  };

/**
 * `WL_DEV_WORLD_URL` is the address of the local world, which imitates all outside services. `WL_DEV_WORKER_URL` is the address
 * of another game server. A packaged game ignores both.
 */
export const findWebServiceAddresses = (
  packaged: boolean,
  env: Readonly<Record<string, string | undefined>>,
): WebServiceAddresses => {
  const world = packaged ? '' : (env.WL_DEV_WORLD_URL ?? '').trim().replace(/\/+$/, '');
  return {
    workerBase: workerBase(packaged, { WL_DEV_WORKER_URL: env.WL_DEV_WORKER_URL || world }),
    signIn: world
      ? { authorizationPage: `${world}/auth/google/authorize`, redirectBase: world }
      : // The real sign-in page sends the browser back to the real game server only.
        { authorizationPage: AUTHORIZATION_PAGE, redirectBase: workerBase(true, {}) },
    route: world ? routeInto(world) : goStraight,
    socialSites,
    tileCacheName: world ? 'tileCache-local' : 'tileCache',
  };
};
