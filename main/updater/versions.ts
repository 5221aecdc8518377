/** Versions are three whole numbers: 1.9.5 comes before 1.10.0. */

type Version = readonly [major: number, minor: number, patch: number];

/** Null for everything else, also for a version with a suffix. */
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

/** A minimum that can't be read keeps nobody out of the game. */
export const isBelowMinimum = (current: string, minimum: string | null): boolean =>
  minimum !== null && isBefore(current, minimum);

/**
 * An older version would not understand the save. One with a suffix can't be told from an older one, and so replaces only
 * such another.
 */
export const isNewer = (offered: string, current: string): boolean =>
  parseSemver(current) ? isBefore(current, offered) : offered !== current;
