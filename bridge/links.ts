/** The world outside: plain HTTP reads, the system's browser, the key of the map tiles. */
import { text } from './checks.ts';
import { answers, none, request, takes } from './table.ts';

export const httpAPI = {
  get: request('http-get', takes<[url: string]>(text), answers<string>()),
} as const;

export const externalLinksAPI = {
  openExternal: request('shell:open-external', takes<[url: string]>(text), answers<void>()),
} as const;

export const mapTilesAPI = {
  getKey: request('mapTiles:get-key', none, answers<string | null>()),
} as const;
