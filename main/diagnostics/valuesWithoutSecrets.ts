/** Removes secrets from values that are to be logged, and shortens long values. */

const SENSITIVE_KEY = /token|authorization|cookie|credential|password|secret|header|email|google[_-]?sub/i;
const REDACTED = '[REDACTED]';
const MAX_STRING_LENGTH = 512;
const MAX_ENTRIES = 32;
const MAX_DEPTH = 5;

/** Replaces the values of sensitive keys, at any depth. */
export const redact = (value: unknown): unknown => {
  if (Array.isArray(value)) return value.map(redact);
  if (typeof value !== 'object' || value === null) return value;
  return Object.fromEntries(Object.entries(value).map(([key, one]) => [key, SENSITIVE_KEY.test(key) ? REDACTED : redact(one)]));
};

/** Replaces the values of sensitive keys, and shortens long texts, long lists and deep objects. */
export const safeValue = (value: unknown, depth = 0): unknown => {
  if (value === undefined) return undefined;
  if (depth > MAX_DEPTH) return '[TRUNCATED_DEPTH]';
  if (typeof value === 'string') return value.length > MAX_STRING_LENGTH ? `${value.slice(0, MAX_STRING_LENGTH)}…` : value;
  if (Array.isArray(value)) return value.slice(0, MAX_ENTRIES).map((entry) => safeValue(entry, depth + 1));
  if (typeof value !== 'object' || value === null) return value;
  return Object.fromEntries(
    Object.entries(value).map(([key, one]) => [key, SENSITIVE_KEY.test(key) ? REDACTED : safeValue(one, depth + 1)]),
  );
};
