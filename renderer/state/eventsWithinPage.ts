/** Lets the parts of the page send each other events, without knowing who listens. */
import type { Settings } from './settingsRecord.ts';

/** The names of the events, each with the type of its details. */
interface PageEvents {
  /** The player has changed settings. The details hold only the changed ones. */
  'wl:settings-changed': Partial<Settings>;
  /** The page has added a mail, or a mail was deleted because the player has accepted its offer. */
  'wl:email-added': null;
  'wl:mission-accepted': null;
  'wl:mission-completed': null;
  /** The player's aircraft has come near the arrival airport. */
  'wl:approaching-landing': null;
  /**
   * The player's aircraft has moved away from the arrival airport again. The background music, which has stopped on the approach,
   * stays off until the mission ends.
   */
  'wl:leaving-landing': null;
  'wl:landing-music-start': null;
  'wl:landing-music-end': null;
  /** A film with its own sound begins, so the background music pauses until `wl:bgm-resume`. */
  'wl:bgm-suspend': null;
  'wl:bgm-resume': null;
  'wl:cloud-sync-start': null;
  'wl:cloud-sync-end': null;
  /** The player didn't depart in time, and has lost the claimed contract. */
  'wl:competitive-claim-timeout': null;
  /** The purchase of a used aircraft had to wait for the server, and is complete now. */
  'wl:used-market-finalized': { readonly listingId: number };
  /** The server has renewed leases by itself. The event doesn't say until when, so the page has to ask. */
  'wl:leases-renewed': null;
  /** The player has closed the message about reaching a new level. */
  'wl:overlay-closed': null;
  /** The maintenance of an aircraft has begun, ended or changed. */
  'wl:maintenance-synced': null;
  'wl:maintenance-notice-added': null;
  'wl:weekly-settlement-notice': { readonly epoch: string; readonly created: boolean; readonly id?: string };
}

type PageEventMap = { readonly [Name in keyof PageEvents]: CustomEvent<PageEvents[Name]> };

declare global {
  interface WindowEventMap extends PageEventMap {}
}

type Details<Name extends keyof PageEvents> = PageEvents[Name] extends null ? [] : [detail: PageEvents[Name]];

export const sendEventWithinPage = <Name extends keyof PageEvents>(name: Name, ...[detail]: Details<Name>): void => {
  window.dispatchEvent(new CustomEvent(name, { detail }));
};

/** Calls `react` at each of these events, until the returned function is called. */
export const onEventWithinPage = <Name extends keyof PageEvents>(
  name: Name,
  react: (detail: PageEvents[Name]) => void,
): (() => void) => {
  const listening = new AbortController();
  window.addEventListener(name, (event) => react((event as PageEventMap[Name]).detail), { signal: listening.signal });
  return () => listening.abort();
};
