/**
 * The objects that the page finds on its global scope, in the order in which they are published. The
 * first failure stops the rest.
 */
import { aiMissionsAPI } from './aiMissions.ts';
import { authAPI } from './auth.ts';
import { aircraftAPI, airportsAPI, employeesAPI } from './catalogues.ts';
import { aircraftAuditAPI, diagnosticsAPI } from './diagnostics.ts';
import { emailsAPI } from './emails.ts';
import { flightLogAPI } from './flightLog.ts';
import { gameStateAPI } from './gameState.ts';
import { globalEventsAPI } from './globalEvents.ts';
import { inventoryAPI, itemsAPI } from './items.ts';
import { leaderboardAPI } from './leaderboard.ts';
import { externalLinksAPI, httpAPI, mapTilesAPI } from './links.ts';
import { marketAPI } from './market.ts';
import { recruitmentShareAPI } from './recruitmentShare.ts';
import { cloudSaveAPI, saveAPI } from './saves.ts';
import { appAPI, innerChannels, windowAPI } from './shell.ts';
import { simAPI } from './sim.ts';
import type { HandlersOf, PageObject, PushesOf } from './table.ts';
import { updateAPI } from './updates.ts';
import { v1API } from './v1/v1.ts';

/** Published before the program's version is read. */
export const objectsBeforeVersion = {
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

export const objectsAfterVersion = {
  appAPI,
  windowAPI,
  updateAPI,
  aiMissionsAPI,
  simAPI,
} as const;

/** Channels that no published member names: the bridge itself speaks over them. */
export { innerChannels };

type Published = typeof objectsBeforeVersion & typeof objectsAfterVersion;
type Tables = Published & { readonly innerChannels: typeof innerChannels };
type Member = { [Name in keyof Tables]: Tables[Name][keyof Tables[Name]] }[keyof Tables];

/** One handler for each channel that the page can call. */
export type Handlers = HandlersOf<Record<string, Member>>;
/** What the main process sends on each push channel. */
export type Pushes = PushesOf<Record<string, Member>>;

/** An object is missing when its publication, or one before it, has failed. */
export type BridgeObjects = { readonly [Name in keyof Published]?: PageObject<Published[Name]> };
