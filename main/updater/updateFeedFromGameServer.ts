/** Asks the game server whether there is a newer version for this player, and where it can be downloaded. */
import { type Language, languages } from '../../rules/records/columnTypes.ts';
import { parseServerTimeMs, type ServerMs } from '../../rules/times.ts';
import type { ClockWithServerTime } from '../clock.ts';
import { errorText } from '../errorText.ts';
import { fieldsOf, textOrEmpty } from '../readUntypedValues.ts';
import type { CloudAuth } from '../serverLink/cloud/saveBackupHttpClient.ts';
import { exchangeOverHttp } from '../serverLink/httpExchange.ts';

export interface UpdateFeed {
  readonly feedUrl: string;
  readonly requestHeaders: { readonly Authorization: string };
  /**
   * Null if the reply names none. The version that the updater reads from the list then has to do.
   */
  readonly version: string | null;
  readonly minimumSupportedVersion: string | null;
  readonly releaseNotes: string | null;
  readonly releaseNotesByLanguage: Readonly<Partial<Record<Language, string>>> | null;
  readonly mandatory: boolean;
  /** When `requestHeaders` stop giving access to the download. */
  readonly expiresAt: string | null;
}

/**
 * `version` is kept even when nothing is newer, so that the player can be shown the latest one.
 * When access is renewed during a download, `message` becomes the text of the error.
 */
export type UpdateFeedResult =
  | { readonly ok: true; readonly feed: UpdateFeed }
  | { readonly ok: false; readonly reason: 'up-to-date'; readonly message: string; readonly version: string | null }
  | { readonly ok: false; readonly reason: 'not-authenticated' | 'service-unavailable'; readonly message: string };

export interface UpdateRequest {
  readonly platform: string;
  readonly arch: string;
  readonly currentVersion: string;
}

export interface UpdateFeedSource {
  /** Never rejects. */
  resolveUpdateFeed(request: UpdateRequest): Promise<UpdateFeedResult>;
}

interface UpdateChannelServices {
  /** The address of the game server, without a slash at its end. */
  readonly baseUrl: string;
  /**
   * Asked anew for each request, so a sign-in since the last one counts. Null leads to
   * 'not-authenticated'.
   */
  readonly getAuth: () => Pick<CloudAuth, 'google_sub' | 'save_token'> | null;
  readonly clock: Pick<ClockWithServerTime, 'giveUpAfter' | 'hearServerTime'>;
}

const DEFAULT_UPDATE_FEED_TIMEOUT_MS = 8000;

const unavailable = (message: string): UpdateFeedResult => ({ ok: false, reason: 'service-unavailable', message });

/**
 * Keeps only the languages the game knows and drops blank notes. The kept notes aren't trimmed. If
 * none is left the result is null, not an empty record.
 */
const parseReleaseNotesByLanguage = (value: unknown): UpdateFeed['releaseNotesByLanguage'] => {
  const notes = fieldsOf(value);
  const written = languages.filter((language) => textOrEmpty(notes[language]).trim());
  return written.length > 0 ? Object.fromEntries(written.map((language) => [language, textOrEmpty(notes[language])])) : null;
};

/**
 * Turns a reply into a result without throwing for missing fields. The order matters: a reply of
 * `available: false` with version 1.4.0 needs no address or token, so it has to be recognised
 * before those are demanded.
 */
export const parseUpdateFeedResponse = (status: number, body: unknown): UpdateFeedResult => {
  if (status !== 200) return unavailable(`업데이트 서버 응답 오류 (HTTP ${status})`);
  if (typeof body !== 'object' || body === null) return unavailable('업데이트 서버 응답을 해석할 수 없습니다');
  const fields = fieldsOf(body);
  const version = textOrEmpty(fields.version) || null;
  // Only a literal false means that nothing is newer. If the field is missing, the reply counts as
  // an offer, provided it has an address and a token.
  if (fields.available === false) return { ok: false, reason: 'up-to-date', message: '최신 버전입니다', version };
  const [feedUrl, accessToken] = [textOrEmpty(fields.feedUrl), textOrEmpty(fields.accessToken)];
  if (!feedUrl) return unavailable('응답에 feedUrl이 없습니다');
  if (!accessToken) return unavailable('응답에 accessToken이 없습니다');
  const feed = {
    feedUrl,
    version,
    requestHeaders: { Authorization: `Bearer ${accessToken}` },
    minimumSupportedVersion: textOrEmpty(fields.minimumSupportedVersion) || null,
    releaseNotes: textOrEmpty(fields.releaseNotes) || null,
    releaseNotesByLanguage: parseReleaseNotesByLanguage(fields.releaseNotesByLanguage),
    mandatory: fields.mandatory === true,
    expiresAt: textOrEmpty(fields.expiresAt) || null,
  };
  return { ok: true, feed };
};

/** Returns false for a time that can't be read. */
export const isFeedExpired = ({ expiresAt }: Pick<UpdateFeed, 'expiresAt'>, now: ServerMs): boolean =>
  expiresAt !== null && parseServerTimeMs(expiresAt) <= now;

export const createWorkerUpdateChannel = ({ baseUrl, getAuth, clock }: UpdateChannelServices): UpdateFeedSource => {
  const getJson = async (url: string, headers: Readonly<Record<string, string>>) => {
    // `progress` is kept beside the reply because it tells afterwards whether a failure came from
    // the time limit.
    const { reply, progress } = exchangeOverHttp(
      { method: 'GET', url, headers, deadlineMs: DEFAULT_UPDATE_FEED_TIMEOUT_MS },
      clock,
    );
    try {
      const { status, headers, body } = await reply;
      // The reply says when the access to the update expires. Without the server's time, a wrong clock of this computer could
      // make that access look expired at once.
      clock.hearServerTime(headers.date);
      // An empty body becomes null instead of a parser error, so that the status still reaches
      // `parseUpdateFeedResponse`: an empty reply with status 500 is reported as HTTP 500.
      const data: unknown = JSON.parse(body.toString('utf8') || 'null');
      return { status, data };
    } catch (error) {
      // Asked first, so that a reply broken off by the time limit is reported as late, whatever
      // error the exchange ended with.
      if (progress.isPastDeadline) throw new Error(`업데이트 서버 응답 시간 초과(${DEFAULT_UPDATE_FEED_TIMEOUT_MS}ms)`);
      // The parser's message isn't passed on, because it quotes the reply, and so perhaps the access token.
      throw error instanceof SyntaxError ? new Error('UPDATE_REPLY_UNREADABLE') : error;
    }
  };

  return {
    resolveUpdateFeed: async ({ platform, arch, currentVersion }) => {
      // Covers everything from reading the sign-in to parsing, since this method must not reject:
      // `runCheck` awaits it outside its own `try`, and a rejection would leave the game in the
      // phase 'checking'.
      try {
        const { google_sub, save_token } = getAuth() ?? {};
        // Without both values no request is sent, and nothing is logged, as being signed out is an
        // ordinary state.
        if (!google_sub || !save_token) return { ok: false, reason: 'not-authenticated', message: '로그인이 필요합니다' };
        // Escapes the values, so that characters such as `&` or `+` can't break up the address.
        const query = new URLSearchParams({ google_sub, platform, arch, currentVersion });
        const headers = { Authorization: `Bearer ${save_token}`, Accept: 'application/json' };
        const { status, data } = await getJson(`${baseUrl}/update/latest?${query}`, headers);
        const result = parseUpdateFeedResponse(status, data);
        // Having the latest version is a normal outcome and isn't worth a warning.
        if (!result.ok && result.reason !== 'up-to-date') console.warn(`[update] feed 조회 실패: ${result.message}`);
        return result;
      } catch (error) {
        const message = errorText(error);
        console.warn(`[update] 업데이트 서버에 연결하지 못했습니다: ${message}`);
        // A lost connection, a late reply and an unreadable one all end here and look to the
        // caller like a refusal by the server.
        return unavailable(message);
      }
    },
  };
};
