/** Writes and reads the format of an uploaded save: the lengths of its two sealed databases, then both databases. */
import type { IncomingHttpHeaders } from 'node:http';
import type { SaveContent } from '../../save/installSave.ts';

/** The result of a download. Both databases are still encrypted, like the packages in the save folder. */
export type CloudDownload = (SaveContent & { readonly success: true; readonly revision: number }) | { readonly success: false };

export const SAVE_MEDIA_TYPE = 'application/vnd.wingloom.save-v1';

const HEAD_LENGTH = 8;
/** No sealed database is shorter: the initialisation vector and the tag of the save cipher take 32 bytes. */
export const SHORTEST_PACKAGE = 32;

export const packSaveForUpload = (gameState: Uint8Array, flightLog: Uint8Array | null): Buffer => {
  const head = Buffer.alloc(HEAD_LENGTH);
  head.writeUInt32BE(gameState.length, 0);
  head.writeUInt32BE(flightLog?.length ?? 0, 4);
  return Buffer.concat([head, gameState, flightLog ?? Buffer.alloc(0)]);
};

/** Throws when the revision or any length is wrong. */
export const readSaveDownload = (headers: IncomingHttpHeaders, body: Buffer): CloudDownload & { readonly success: true } => {
  const revision = readRevision(headers['x-wl-save-revision']);
  if (revision === null || body.length < HEAD_LENGTH) throw new Error('Invalid cloud save header');
  const [gameLength, logLength] = [body.readUInt32BE(0), body.readUInt32BE(4)];
  const isWhole =
    gameLength >= SHORTEST_PACKAGE &&
    (logLength === 0 || logLength >= SHORTEST_PACKAGE) &&
    body.length === HEAD_LENGTH + gameLength + logLength;
  if (!isWhole) throw new Error('Invalid cloud save lengths');
  const end = HEAD_LENGTH + gameLength;
  return {
    success: true,
    revision,
    gameState: body.subarray(HEAD_LENGTH, end),
    flightLog: logLength === 0 ? null : body.subarray(end),
  };
};

const readRevision = (text: unknown): number | null => {
  const revision = typeof text === 'string' && /^[1-9][0-9]*$/.test(text) ? Number(text) : null;
  return Number.isSafeInteger(revision) ? revision : null;
};
