/** Lets the page load data from the web, open links in the system's browser, and get the key for the map tiles. */
import { text } from './argumentChecks.ts';
import { declareAnswer, declareArguments, noArguments, requestChannel } from './channelDeclarations.ts';

const takesUrl = declareArguments<[url: string]>(text);

export const httpAPI = {
  get: requestChannel('http-get', takesUrl, declareAnswer<string>()),
} as const;

export const externalLinksAPI = {
  openExternal: requestChannel('shell:open-external', takesUrl, declareAnswer<void>()),
} as const;

export const mapTilesAPI = {
  getKey: requestChannel('mapTiles:get-key', noArguments, declareAnswer<string | null>()),
} as const;
