/** Exchanges the backup of the save with the game server, and fetches the key of the map tiles. Nothing here ever rejects. */
import type { CloudSaveStatus, CloudSaveTransferResult } from '../../../bridge/saves.ts';
import type { Clock } from '../../clock.ts';
import { fieldsOf } from '../../readUntypedValues.ts';
import { exchangeOverHttp, type HttpReply, type HttpRequest } from '../httpExchange.ts';
import {
  type CloudDownload,
  packSaveForUpload,
  readSaveDownload,
  SAVE_MEDIA_TYPE,
  SHORTEST_PACKAGE,
} from './uploadedSaveFormat.ts';

const TRANSFER_DEADLINE_MS = 120_000;
const STATUS_DEADLINE_MS = 30_000;
const LARGEST_SAVE_BYTES = 1024 ** 3;

export interface CloudAuth {
  readonly google_sub: string;
  readonly save_token: string;
  readonly baseUrl: string;
}

/** Each account has only this one slot for its backup. */
export const LEGACY_CLOUD_SAVE_SLOT = 1;

export interface CloudClient {
  uploadSaveToCloud(
    auth: CloudAuth,
    slot: number,
    gameState: Uint8Array,
    flightLog: Uint8Array | null,
  ): Promise<CloudSaveTransferResult>;
  /** Returns null when it isn't known whether there is a backup. */
  getCloudSaveStatus(auth: CloudAuth, slot: number): Promise<CloudSaveStatus | null>;
  downloadSaveFromCloud(auth: CloudAuth, slot: number): Promise<CloudDownload>;
  /** Returns null when the server hasn't sent a key. */
  getMapTileKey(auth: CloudAuth): Promise<string | null>;
}

type Question = Pick<HttpRequest, 'method' | 'deadlineMs' | 'longestReplyBytes'> &
  Partial<Pick<HttpRequest, 'headers' | 'body'>> & {
    readonly path: string;
    readonly query?: Readonly<Record<string, string>>;
  };

/** `diagnostics` tells whether the console shows the result of each request for the map key. */
export const createCloudClient = (clock: Pick<Clock, 'giveUpAfter'>, diagnostics: boolean): CloudClient => {
  const ask = async (auth: CloudAuth, { path, query, headers, ...request }: Question): Promise<HttpReply> => {
    const url = new URL(auth.baseUrl + path);
    for (const [name, value] of Object.entries(query ?? {})) url.searchParams.set(name, value);
    const authorization = auth.save_token && { Authorization: `Bearer ${auth.save_token}` };
    const { reply, progress } = exchangeOverHttp({ ...request, url: url.href, headers: { ...headers, ...authorization } }, clock);
    try {
      return await reply;
    } catch (error) {
      throw progress.isPastDeadline ? Object.assign(new Error('Cloud Save request timed out'), { code: 'ETIMEDOUT' }) : error;
    }
  };

  return {
    uploadSaveToCloud: async (auth, slot, gameState, flightLog) => {
      if (gameState.length < SHORTEST_PACKAGE || (flightLog && flightLog.length < SHORTEST_PACKAGE)) return { success: false };
      try {
        const body = packSaveForUpload(gameState, flightLog);
        const reply = await ask(auth, {
          method: 'POST',
          path: '/save/upload',
          headers: {
            'Content-Type': SAVE_MEDIA_TYPE,
            'X-WL-Save-Account': auth.google_sub,
            'X-WL-Save-Slot': String(slot),
            'Content-Length': String(body.length),
          },
          body,
          deadlineMs: TRANSFER_DEADLINE_MS,
        });
        const { success, revision } = readJson(reply);
        return success === true && typeof revision === 'number' ? { success, revision } : { success: false };
      } catch (error) {
        console.error('[cloudSave] upload failed', error);
        return { success: false };
      }
    },

    getCloudSaveStatus: async (auth, slot) => {
      try {
        const query = { google_sub: auth.google_sub, slot: String(slot) };
        const reply = await ask(auth, { method: 'GET', path: '/save/status', query, deadlineMs: STATUS_DEADLINE_MS });
        if (reply.status !== 200) return null;
        const { exists, revision, updated_at } = readJson(reply);
        return {
          exists: Boolean(exists),
          revision: typeof revision === 'number' ? revision : 0,
          updated_at: typeof updated_at === 'string' ? updated_at : null,
        };
      } catch (error) {
        console.error('[cloudSave] status check failed', error);
        return null;
      }
    },

    downloadSaveFromCloud: async (auth, slot) => {
      try {
        const reply = await ask(auth, {
          method: 'GET',
          path: '/save/download',
          query: { google_sub: auth.google_sub, slot: String(slot) },
          headers: { Accept: SAVE_MEDIA_TYPE },
          deadlineMs: TRANSFER_DEADLINE_MS,
          longestReplyBytes: LARGEST_SAVE_BYTES,
        });
        const mediaType = reply.headers['content-type']?.split(';')[0]?.trim().toLowerCase();
        if (reply.status === 200 && mediaType === SAVE_MEDIA_TYPE) return readSaveDownload(reply.headers, reply.body);
        if (reply.status === 200 && mediaType !== 'application/json') throw new Error('Unsupported cloud save response type');
        return readJsonDownload(reply);
      } catch (error) {
        console.error('[cloudSave] download failed', error);
        return { success: false };
      }
    },

    getMapTileKey: async (auth) => {
      const host = URL.canParse(auth.baseUrl) ? new URL(auth.baseUrl).host : 'invalid-base';
      try {
        const query = { google_sub: auth.google_sub };
        const reply = await ask(auth, { method: 'GET', path: '/map-key', query, deadlineMs: STATUS_DEADLINE_MS });
        const { success, api_key } = readJson(reply);
        const key = success === true && typeof api_key === 'string' && api_key !== '' ? api_key : null;
        if (diagnostics) console.log(`[map-key] status=${reply.status} host=${host} key=${key === null ? 'none' : 'received'}`);
        return key;
      } catch (error) {
        console.error(`[map-key] status=error host=${host}`, error);
        return null;
      }
    },
  };
};

/** Returns the fields of the reply, or none if it is a refusal. */
const readJson = ({ status, body }: HttpReply) => {
  const data = fieldsOf(body.length === 0 ? null : JSON.parse(body.toString('utf8')));
  return status === 200 ? data : {};
};

/** Reads a backup in the form in which older servers send it. */
const readJsonDownload = (reply: HttpReply): CloudDownload => {
  const { success, revision, game_state, flight_log } = readJson(reply);
  if (success !== true || typeof revision !== 'number' || typeof game_state !== 'string') return { success: false };
  return {
    success,
    revision,
    gameState: Buffer.from(game_state, 'base64'),
    flightLog: typeof flight_log === 'string' && flight_log !== '' ? Buffer.from(flight_log, 'base64') : null,
  };
};
