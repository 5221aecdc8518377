/**
 * The objects that the page finds on its global scope, in the order in which they are published. The
 * first failure stops the rest.
 */
import { aiMissionsAPI } from './aiMissions.ts';
import { authAPI, leaderboardAPI } from './auth.ts';
import { aircraftAPI, airportsAPI, employeesAPI } from './catalogues.ts';
import { aircraftAuditAPI, diagnosticsAPI } from './diagnostics.ts';
import { emailsAPI } from './emails.ts';
import { flightLogAPI } from './flightLog.ts';
import { gameStateAPI } from './gameState.ts';
import { globalEventsAPI } from './globalEvents.ts';
import { inventoryAPI, itemsAPI } from './items.ts';
import { externalLinksAPI, httpAPI, mapTilesAPI } from './links.ts';
import { marketAPI } from './market.ts';
import { recruitmentShareAPI } from './recruitmentShare.ts';
import { cloudSaveAPI, saveAPI } from './saves.ts';
import { appAPI, shellInnerChannels, updateAPI, windowAPI } from './shell.ts';
import { simAPI } from './sim.ts';
import type { HandlersOf, ObjectTable, PageObject, PushesOf } from './table.ts';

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
export const innerChannels = shellInnerChannels;

type Tables = typeof objectsBeforeVersion & typeof objectsAfterVersion & { innerChannels: typeof innerChannels };
type Merged<U> = (U extends unknown ? (one: U) => void : never) extends (all: infer All) => void ? All : never;

/** One handler for each channel that the page can call. */
export type Handlers = Merged<
  { [K in keyof Tables]: Tables[K] extends ObjectTable ? HandlersOf<Tables[K]> : never }[keyof Tables]
>;
/** What the main process sends on each push channel. */
export type Pushes = Merged<{ [K in keyof Tables]: Tables[K] extends ObjectTable ? PushesOf<Tables[K]> : never }[keyof Tables]>;

type Published = typeof objectsBeforeVersion & typeof objectsAfterVersion;
export type BridgeObjects = {
  readonly [K in keyof Published]?: Published[K] extends ObjectTable ? PageObject<Published[K]> : never;
};
