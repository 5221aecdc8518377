/** Decides which aircraft of the catalogue is loaded in the simulator, from the simulator's report and the installed files. */
import { AIRCRAFT_SIGNATURE_RULES, ATR_AIRFRAME_IDS, EXACT_CATALOG_TITLES } from './aircraftSignatures.ts';

/** An aircraft as the simulator reports it. */
export interface AircraftIdentity {
  readonly atcType?: string | null | undefined;
  readonly title?: string | null | undefined;
  readonly atcModel?: string | null | undefined;
  readonly liveryName?: string | null | undefined;
  readonly liveryFolder?: string | null | undefined;
}

/** A title that the game knows already, and the catalogue aircraft to which it belongs. */
export interface KnownAircraftTitle {
  readonly title: string;
  readonly atcType: string | null;
  readonly atcModel: string | null;
  readonly aircraft_id: string | null;
}

/** What the installed files say about an aircraft. */
export interface AircraftEvidence {
  readonly ids: readonly string[];
  /** Whether some of the files belong to no known aircraft, so that `ids` might be incomplete. */
  readonly unresolved: boolean;
  /**
   * The catalogue ids of the aircraft on which the files are based, as far as `originalAircraftOfLiveries.ts` lists these
   * aircraft.
   */
  readonly originIds?: readonly string[];
}

interface AircraftIdentityDecision {
  readonly id: string | null;
  /** Whether to store the title, so that the title alone identifies the aircraft next time. */
  readonly register: boolean;
  readonly conflict: boolean;
}

type Registry = readonly KnownAircraftTitle[];
type Evidence = AircraftEvidence | null;

/** `AL022` and `AL023` of the catalogue are the same aircraft in the simulator. */
const canonicalMatchedId = (id: string): string => (id === 'AL023' ? 'AL022' : id);
const canonicalIds = (ids: readonly string[] = []): readonly string[] => [...new Set(ids.map(canonicalMatchedId))];

const trimmed = (text: string | null | undefined): string => text?.trim() ?? '';
/** Removes the prefix with which the simulator marks the key of a translated text. */
const unwrapCfgToken = (text: string | null | undefined): string => (text ?? '').replace(/^TT:/, '');

const decided = (id: string | null | undefined, conflict = false): AircraftIdentityDecision => ({
  id: conflict ? null : (id ?? null),
  register: false,
  conflict,
});

const knownAircraft = ({ title, atcType, atcModel }: AircraftIdentity, registry: Registry): string | undefined => {
  const row = registry.find((known) => known.title === title);
  const id = row?.aircraft_id ?? EXACT_CATALOG_TITLES.get(title ?? '');
  if (id) return canonicalMatchedId(id);
  return trimmed(title) && trimmed(atcType).toUpperCase() === 'ATR' ? ATR_AIRFRAME_IDS.get(trimmed(atcModel)) : undefined;
};

const BOEING = 'ATCCOM.ATC_NAME BOEING.0.text';

/** Whether type and model are those that both the 737-800 and the 737 MAX report. */
const hasShared737Signature = ({ atcType, atcModel }: AircraftIdentity): boolean =>
  unwrapCfgToken(trimmed(atcType)) === BOEING && unwrapCfgToken(trimmed(atcModel)) === 'ATCCOM.AC_MODEL B738.0.text';

const isAmbiguous = (type: string, model: string): boolean =>
  (type === BOEING && model === 'ATCCOM.AC_MODEL_B744.0.text') || (type === 'ATR' && model === '72-600');

const signatureCandidates = (identity: AircraftIdentity, registry: Registry): readonly string[] => {
  const [type, model] = [identity.atcType ?? '', identity.atcModel ?? ''];
  if (!trimmed(type + model) || isAmbiguous(type, model) || hasShared737Signature(identity)) return [];
  const known = registry.filter((row) => (row.atcType ?? '') === type && (row.atcModel ?? '') === model);
  const [plainType, plainModel] = [unwrapCfgToken(type), unwrapCfgToken(model)];
  const fixed = AIRCRAFT_SIGNATURE_RULES.filter((rule) => rule.atcType === plainType && rule.atcModel === plainModel);
  return canonicalIds([...known.flatMap((row) => row.aircraft_id || []), ...fixed.map((rule) => rule.aircraftId)]);
};

const IFLY_737_MAX_TITLES = [
  'Trinity Airways (HL8754)',
  'Japan Airlines | JA400J (166 seats)',
  'Japan Airlines | JA400J (178 seats)',
];

const shared737Decision = (identity: AircraftIdentity, evidence: Evidence): AircraftIdentityDecision | null => {
  if (!hasShared737Signature(identity)) return null;
  const title = trimmed(identity.title);
  const isMax = IFLY_737_MAX_TITLES.includes(title) || /^ifly 737-max8(200)?([\s(]|$)/i.test(title);
  const [origin, ...others] = canonicalIds(evidence?.originIds);
  if (others.length > 0 || (isMax && origin && origin !== 'AL011')) return decided(null, true);
  if (evidence && !evidence.unresolved && (origin === 'AL011' || origin === 'AL022')) return decided(origin);
  return isMax ? decided('AL011') : null;
};

const global6000Decision = (identity: AircraftIdentity, evidence: Evidence): AircraftIdentityDecision | null => {
  const title = trimmed(identity.title);
  const [type, model] = [trimmed(identity.atcType), trimmed(identity.atcModel)];
  const isKnown = title === 'iniBuilds Global Jet' || title === 'iniBuilds Global Jet Futuristic';
  if (!title || (!isKnown && !(type === 'iniBuilds' && model === 'GLEX'))) return null;
  // The title alone isn't enough: an aircraft that reports another type or model isn't a Global 6000.
  const isOther = (type && type !== 'iniBuilds') || (model && model !== 'GLEX');
  return decided('JT007', Boolean(isOther) || (evidence?.originIds ?? []).some((id) => id !== 'JT007'));
};

const kodiakAirframe = (identity: AircraftIdentity, evidenceIds: readonly string[]): string | undefined => {
  const title = trimmed(identity.title);
  const type = trimmed(identity.atcType)
    .toUpperCase()
    .replace(/^\$\$:/, '');
  const isKodiak = title && type === 'KODIAK 100' && trimmed(identity.atcModel).toUpperCase() === 'KODIAK';
  if (!isKodiak || evidenceIds.some((id) => id !== 'TP013' && id !== 'TP014')) return undefined;
  return /^kodiak 100 (amphibian )?cargo(,|$)/i.test(title) ? 'TP014' : 'TP013';
};

const pmdg777Airframe = (identity: AircraftIdentity, evidenceIds: readonly string[]): string | undefined => {
  if (unwrapCfgToken(identity.atcType) !== BOEING) return undefined;
  const model = unwrapCfgToken(identity.atcModel);
  const title = trimmed(identity.title);
  const isPassenger = model === 'ATCCOM.AC_MODEL B772.0.text' && /^(pmdg )?777-200er (ge|pw|rr)(\s|$)/i.test(title);
  const isFreighter = model === 'ATCCOM.AC_MODEL B77L.0.text' && /^pmdg 777f(\s|$)/i.test(title);
  const id = isPassenger ? 'AL030' : isFreighter ? 'AL031' : undefined;
  return evidenceIds.every((found) => found === id) ? id : undefined;
};

const only = <Value>(values: readonly Value[]): Value | undefined => (values.length === 1 ? values[0] : undefined);

export const decideAircraftIdentity = (
  identity: AircraftIdentity,
  registry: Registry,
  evidence: Evidence,
): AircraftIdentityDecision => {
  const special = shared737Decision(identity, evidence) ?? global6000Decision(identity, evidence);
  if (special) return special;
  const known = knownAircraft(identity, registry);
  const evidenceIds = canonicalIds(evidence?.ids);
  const prior = known ?? (identity.title ? only(signatureCandidates(identity, registry)) : undefined);
  if (prior) {
    // `prior` is the aircraft according to title, type and model. It wins even if the files name another one, so that the player
    // doesn't suddenly see a different aircraft.
    const conflict = evidenceIds.some((id) => id !== prior);
    return { id: prior, register: !known && !conflict && !evidence?.unresolved, conflict };
  }
  const proven = evidence?.unresolved ? undefined : only(evidenceIds);
  return decided(proven ?? kodiakAirframe(identity, evidenceIds) ?? pmdg777Airframe(identity, evidenceIds));
};

interface IdentityServices<Type> {
  readonly findType: (id: string) => Type | null;
  readonly learn: (id: string) => void;
}

export const resolveAircraftIdentity = <Type>(
  identity: AircraftIdentity,
  registry: Registry,
  evidence: Evidence,
  { findType, learn }: IdentityServices<Type>,
): { readonly aircraft: Type | null; readonly conflict: boolean } => {
  const { id, register, conflict } = decideAircraftIdentity(identity, registry, evidence);
  const aircraft = id ? findType(id) : null;
  if (id && aircraft && register) learn(id);
  return { aircraft, conflict };
};

/** Returns the catalogue id that title, type and model show without the installed files: a list of one id, or none. */
export const registrySeed = (identity: AircraftIdentity, registry: Registry): readonly string[] => {
  const special = global6000Decision(identity, null);
  const id = special ? special.id : (knownAircraft(identity, registry) ?? only(signatureCandidates(identity, registry)));
  return id ? [id] : [];
};
