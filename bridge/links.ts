/** Lets the page load data from the web, open links in the system's browser, and get the key for the map tiles. */
import { text } from './checks.ts';
import { answers, none, request, takes } from './table.ts';

const takesUrl = takes<[url: string]>(text);

export const httpAPI = {
  get: request('http-get', takesUrl, answers<string>()),
} as const;

export const externalLinksAPI = {
  openExternal: request('shell:open-external', takesUrl, answers<void>()),
} as const;

export const mapTilesAPI = {
  getKey: request('mapTiles:get-key', none, answers<string | null>()),
} as const;
