/** Lets the page load data from the web, open links in the system's browser, and get the key for the map tiles. */
import { text } from '../rules/valueShapes.ts';
import { declareAnswerType, declareArguments, noArguments, requestChannel } from './channelDeclarations.ts';

const takesUrl = declareArguments<[url: string]>(text);

export const httpAPI = {
  get: requestChannel('http-get', takesUrl, declareAnswerType<string>()),
} as const;

export const externalLinksAPI = {
  openExternal: requestChannel('shell:open-external', takesUrl, declareAnswerType<void>()),
} as const;

export const mapTilesAPI = {
  getKey: requestChannel('mapTiles:get-key', noArguments, declareAnswerType<string | null>()),
} as const;
