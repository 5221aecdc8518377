/** Compares versions, which are three whole numbers: 1.9.5 comes before 1.10.0. */

type Version = readonly [major: number, minor: number, patch: number];

/** Returns null for a text that is no version, and for a version with a suffix, such as 1.0.0-beta. */
const parseSemver = (text: string): Version | null => {
  const [, major, minor, patch] = /^(\d+)\.(\d+)\.(\d+)$/.exec(text.trim()) ?? [];
  return major && minor && patch ? [Number(major), Number(minor), Number(patch)] : null;
};

/** Negative when the first comes before the second. */
const compareSemver = (first: Version, second: Version): number =>
  first[0] - second[0] || first[1] - second[1] || first[2] - second[2];

const isBefore = (first: string, second: string): boolean => {
  const [one, other] = [parseSemver(first), parseSemver(second)];
  return one !== null && other !== null && compareSemver(one, other) < 0;
};

/** Returns false for a minimum that can't be read, so that it keeps nobody out of the game. */
export const isBelowMinimum = (current: string, minimum: string | null): boolean =>
  minimum !== null && isBefore(current, minimum);

/**
 * Whether the offered version can replace the current one. An older version wouldn't understand the save. A version with a suffix
 * can't be compared, so it is offered only to a game whose own version has a suffix.
 */
export const isNewer = (offered: string, current: string): boolean =>
  parseSemver(current) ? isBefore(current, offered) : offered !== current;
