/** Lets the page load data from the web, open links in the system's browser, and get the key for the map tiles. */
import { text } from './checks.ts';
import { answersWith, noArguments, request, takesArguments } from './table.ts';

const takesUrl = takesArguments<[url: string]>(text);

export const httpAPI = {
  get: request('http-get', takesUrl, answersWith<string>()),
} as const;

export const externalLinksAPI = {
  openExternal: request('shell:open-external', takesUrl, answersWith<void>()),
} as const;

export const mapTilesAPI = {
  getKey: request('mapTiles:get-key', noArguments, answersWith<string | null>()),
} as const;
