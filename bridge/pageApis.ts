/**
 * Lists the objects that the page finds on its global scope, in the order in which they are published. If publishing one of them
 * fails, the objects after it are missing.
 */

import { authAPI } from './accountAndItsSave.ts';
import { aiMissionsAPI } from './aiMissions.ts';
import type { HandlersOf, PageApi, PushPayloadsOf } from './channelDeclarations.ts';
import { aircraftAuditAPI, diagnosticsAPI } from './diagnosticLog.ts';
import { emailsAPI } from './emails.ts';
import { flightLogAPI } from './flightAndMoneyLogs.ts';
import { gameStateAPI } from './gameState.ts';
import { inventoryAPI, itemsAPI } from './items.ts';
import { recruitmentShareAPI } from './jobCandidatePictureSharing.ts';
import { leaderboardAPI } from './leaderboard.ts';
import { marketAPI } from './market.ts';
import { updateAPI } from './programUpdates.ts';
import { aircraftAPI, airportsAPI, employeesAPI } from './referenceCatalogues.ts';
import { cloudSaveAPI, saveAPI } from './saves.ts';
import { globalEventsAPI } from './serverEventsAndPlayerPositions.ts';
import { appAPI, channelsHiddenFromPage, windowAPI } from './shell.ts';
import { simAPI } from './sim.ts';
import { v1API } from './v1/allV1Calls.ts';
import { externalLinksAPI, httpAPI, mapTilesAPI } from './webRequestsAndLinks.ts';

/** These objects are published before the program's version is read, so the page has them even if reading the version fails. */
export const pageApisPublishedFirst = {
  httpAPI,
  aircraftAuditAPI,
  diagnosticsAPI,
  airportsAPI,
  aircraftAPI,
  employeesAPI,
  gameStateAPI,
  flightLogAPI,
  itemsAPI,
  inventoryAPI,
  emailsAPI,
  marketAPI,
  recruitmentShareAPI,
  externalLinksAPI,
  authAPI,
  v1API,
  globalEventsAPI,
  cloudSaveAPI,
  mapTilesAPI,
  leaderboardAPI,
  saveAPI,
} as const;

export const pageApisPublishedLast = {
  appAPI,
  windowAPI,
  updateAPI,
  aiMissionsAPI,
  simAPI,
} as const;

/** Channels that the bridge itself uses. The page gets no functions for them. */
export { channelsHiddenFromPage };

type Published = typeof pageApisPublishedFirst & typeof pageApisPublishedLast;
type Tables = Published & { readonly channelsHiddenFromPage: typeof channelsHiddenFromPage };
type Member = { [Name in keyof Tables]: Tables[Name][keyof Tables[Name]] }[keyof Tables];

/** One handler for each channel that the page can call. */
export type PageCallHandlers = HandlersOf<Record<string, Member>>;
/** What the main process sends on each push channel. */
export type PushPayloads = PushPayloadsOf<Record<string, Member>>;

/** The objects on the page's global scope. If publishing one of them has failed, this object and all after it are missing. */
export type PageApis = { readonly [Name in keyof Published]?: PageApi<Published[Name]> };
