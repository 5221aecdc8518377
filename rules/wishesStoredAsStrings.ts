/**
 * Turns wishes of the player into strings, and back. The same wish always gives the same string, by which its open request is
 * found again after a restart. The format must not change, because the strings are stored. Wishes whose strings are never read
 * back aren't in this file.
 */
import { isWellFormedCrewMission } from './autonomous/missionSearchAndFerryToStart.ts';
import type { NameChangeTarget } from './playerAndCompanyNameChange.ts';
import type { AiMissionCandidate } from './records/autonomousMissions.ts';
import { parseAndCheckJson, unfitValueMarker } from './valueShapes.ts';

interface WishFormat<Wish> {
  write(wish: Wish): string;
  /** Returns the wish, or null when the string stands for another kind of wish. */
  read(text: string | null | undefined): Wish | null;
}

const parts = (text: string | null | undefined, pattern: RegExp): readonly string[] | null =>
  pattern.exec(text ?? '')?.slice(1) ?? null;

interface Relocation {
  readonly instanceId: string;
  readonly icao: string;
  readonly kind: 'FERRY' | 'HUB_MOVE';
}
export const relocationWishFormat: WishFormat<Relocation> = {
  write: ({ instanceId, icao, kind }) => `relocate:${instanceId}:${icao}:${kind}`,
  read: (text) => {
    const [instanceId = '', icao = '', kind] = parts(text, /^relocate:([^:]+):([^:]+):(FERRY|HUB_MOVE)$/) ?? [];
    return kind ? { instanceId, icao, kind: kind === 'FERRY' ? kind : 'HUB_MOVE' } : null;
  },
};

interface Start {
  readonly instanceId: string;
  /** The mission to start, or null when the stored string can't be read any more. */
  readonly candidate: AiMissionCandidate | null;
}
export const crewMissionStartWishFormat: WishFormat<Start> = {
  write: ({ instanceId, candidate }) => `ai-start:${instanceId}:${JSON.stringify(candidate)}`,
  read: (text) => {
    const [instanceId, json = ''] = parts(text, /^ai-start:([^:]+):(.*)$/s) ?? [];
    return instanceId ? { instanceId, candidate: parse(json, isWellFormedCrewMission) } : null;
  },
};

export const earningsCollectionWishFormat: WishFormat<{ readonly sessionId: string }> = {
  write: ({ sessionId }) => `ai-collect:${sessionId}`,
  read: (text) => {
    const [sessionId] = parts(text, /^ai-collect:(.+)$/) ?? [];
    return sessionId ? { sessionId } : null;
  },
};

interface Deal {
  readonly typeId: string;
  readonly pickupIcao: string;
  readonly registration: string;
}
export const purchaseWishFormat: WishFormat<Deal & { readonly coupon: string }> = {
  write: ({ typeId, pickupIcao, registration, coupon }) => `purchase:${typeId}:${pickupIcao}:${registration}:${coupon}`,
  read: (text) => {
    const [typeId, pickupIcao = '', registration = '', coupon = ''] =
      parts(text, /^purchase:([^:]+):([^:]+):([^:]+):([^:]*)$/) ?? [];
    return typeId ? { typeId, pickupIcao, registration, coupon } : null;
  },
};
export const leaseWishFormat: WishFormat<Deal> = {
  write: ({ typeId, pickupIcao, registration }) => `lease:${typeId}:${pickupIcao}:${registration}`,
  read: (text) => {
    const [typeId, pickupIcao = '', registration = ''] = parts(text, /^lease:([^:]+):([^:]+):([^:]+)$/) ?? [];
    return typeId ? { typeId, pickupIcao, registration } : null;
  },
};

interface NameChange {
  readonly target: NameChangeTarget;
  readonly name: string;
}
const isNameChange = (value: unknown): value is NameChange => {
  const { target, name } = Object(value);
  return (target === 'nickname' || target === 'company_name') && typeof name === 'string';
};
export const nameChangeWishFormat: WishFormat<NameChange> = {
  write: ({ target, name }) => JSON.stringify({ target, name }),
  read: (text) => parse(text ?? '', isNameChange),
};

const parse = <Value>(json: string, isValue: (value: unknown) => value is Value): Value | null =>
  parseAndCheckJson(json, (value) => (isValue(value) ? value : unfitValueMarker));
