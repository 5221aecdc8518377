/** Converts what the updater reports into the form in which the page shows it. */
import type { UpdateProgress } from '../../bridge/programUpdates.ts';
import type { DownloadProgress } from '../../desktop/programUpdaterTypes.ts';
import { fieldsOf, isNumber, textOrEmpty } from '../readUntypedValues.ts';

const size = (value: unknown): number => (isNumber(value) && value > 0 ? value : 0);

export const normalizeProgress = (raw: DownloadProgress): UpdateProgress => {
  const total = size(raw.total);
  const transferred = total > 0 ? Math.min(total, size(raw.transferred)) : size(raw.transferred);
  const reckoned = total > 0 ? (transferred / total) * 100 : 0;
  const percent = Math.min(100, Math.max(0, Math.round(isNumber(raw.percent) ? raw.percent : reckoned)));
  return { percent, transferred, total, bytesPerSecond: size(raw.bytesPerSecond) };
};

/** Returns the release notes as one string. `raw` is a string, or a list with a `note` for each version. */
export const normalizeReleaseNotes = (raw: unknown): string | null => {
  const notes = Array.isArray(raw) ? raw.map((entry) => textOrEmpty(fieldsOf(entry).note).trim()) : [textOrEmpty(raw).trim()];
  return notes.filter(Boolean).join('\n\n') || null;
};

/** Whether the download failed with HTTP status 401: the access to it has expired. Errors hold the status in different forms. */
export const isHttp401 = (error: unknown): boolean => {
  const { statusCode, status, code } = typeof error === 'object' && error !== null ? (error as Record<string, unknown>) : {};
  if (statusCode === 401 || status === 401 || code === 'HTTP_ERROR_401') return true;
  const message = error instanceof Error ? error.message : String(error);
  return /(?:http\s+|status\s*(?:code)?\s*[:=]?\s*|^)401(?!\w)/i.test(message);
};
