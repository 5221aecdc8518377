/** What the parts of the page tell each other without knowing who listens. */
import type { Settings } from './settingsRecord.ts';

/** Each with what it says besides its name. */
interface PageEvents {
  /** What has changed. */
  'wl:settings-changed': Partial<Settings>;
  /** The page has written one itself. */
  'wl:email-added': null;
  'wl:mission-accepted': null;
  'wl:mission-completed': null;
  /** Near the arrival. */
  'wl:approaching-landing': null;
  /** Away from it again. Nobody brings the music back for that. */
  'wl:leaving-landing': null;
  'wl:landing-music-start': null;
  'wl:landing-music-end': null;
  /** Around a film with a sound of its own. */
  'wl:bgm-suspend': null;
  'wl:bgm-resume': null;
  'wl:cloud-sync-start': null;
  'wl:cloud-sync-end': null;
  /** The player didn't depart in time. */
  'wl:competitive-claim-timeout': null;
  /** A purchase that had to wait for the server. */
  'wl:used-market-finalized': { readonly listingId: number };
  /** By the server itself. It doesn't say until when. */
  'wl:leases-renewed': null;
  /** For screens that wait for a free view. */
  'wl:overlay-closed': null;
  /** For screens that keep a list of aircraft in the workshop. */
  'wl:maintenance-synced': null;
  'wl:maintenance-notice-added': null;
  'wl:weekly-settlement-notice': { readonly epoch: string; readonly created: boolean; readonly id?: string };
}

type PageEventMap = { readonly [Name in keyof PageEvents]: CustomEvent<PageEvents[Name]> };

declare global {
  interface WindowEventMap extends PageEventMap {}
}

type Details<Name extends keyof PageEvents> = PageEvents[Name] extends null ? [] : [detail: PageEvents[Name]];

export const tell = <Name extends keyof PageEvents>(name: Name, ...[detail]: Details<Name>): void => {
  window.dispatchEvent(new CustomEvent(name, { detail }));
};

/** Calls `react` at each of these events, until the returned function is called. */
export const hear = <Name extends keyof PageEvents>(name: Name, react: (detail: PageEvents[Name]) => void): (() => void) => {
  const listening = new AbortController();
  window.addEventListener(name, (event) => react((event as PageEventMap[Name]).detail), { signal: listening.signal });
  return () => listening.abort();
};
