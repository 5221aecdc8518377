/** Finds out which catalogue aircraft a title or livery belongs to, from the configuration files of the installed add-ons. */
import path from 'node:path';
import { setImmediate as nextTurn } from 'node:timers/promises';
import { type AircraftConfig, listAircraftTitles, vfsPath } from './aircraftConfig.ts';
import type { AircraftEvidence, AircraftIdentity } from './aircraftIdentityRules.ts';
import { AIRCRAFT_ORIGIN_RULES, type AircraftOriginRule } from './originalAircraftOfLiveries.ts';

export interface AircraftConfigFile {
  /** The path on this computer. */
  readonly path: string;
  /** The file's path within the add-on's folder, and also in the simulator's file system. */
  readonly vfs: string;
  readonly data: AircraftConfig;
}

/** Returns the catalogue ids of an aircraft by its title, type and model alone, without the add-ons' files. */
export type FindCatalogueIds = (identity: Pick<AircraftIdentity, 'title' | 'atcType' | 'atcModel'>) => readonly string[];

/** The result of following a configuration file to the aircraft on which it is based, perhaps through further files. */
interface Chain {
  /** The catalogue ids of the aircraft on which the file is based. Empty when that aircraft is unknown. */
  readonly ids: readonly string[];
  readonly originVfs: string;
  readonly rules: readonly AircraftOriginRule[];
}

interface Candidate extends Chain {
  readonly title: string;
  /** The paths of all configuration files on the way from this aircraft to the one on which it is based. */
  readonly configs: readonly string[];
}

interface Preset extends Candidate {
  readonly container: string;
  readonly presetVfs: string;
  readonly tags: ReadonlySet<string>;
}

interface Livery {
  /** `container` and `requiredTags` are missing when the livery's file can't be used. */
  readonly container?: string;
  readonly requiredTags?: readonly string[];
  readonly choices: readonly Preset[];
}

export interface InstalledAircraftMatches extends Omit<Livery, 'choices'> {
  readonly source: 'livery' | 'title' | 'none';
  readonly folder: string;
  readonly candidates: readonly Candidate[];
}

export interface AircraftGraph {
  /** Returns null when the installed files say nothing about this aircraft. */
  lookup(identity: AircraftIdentity): AircraftEvidence | null;
  /** Returns the files behind the answer of `lookup`, and the rules of `originalAircraftOfLiveries.ts` that apply to them. */
  describe(identity: AircraftIdentity): InstalledAircraftMatches;
  /** How many aircraft of the catalogue were found among the installed files. */
  readonly candidateCount: number;
}

/** How many files are followed at most, when one add-on is based on another, that one on a third, and so on. */
const MAX_CHAIN = 64;
const MAX_TAG_FOLDERS = 512;

const unique = <Value>(values: Iterable<Value>): readonly Value[] => [...new Set(values)];
const before = (text: string, part: string): string => text.slice(0, text.indexOf(part));
const addTo = <Key, Value>(lists: Map<Key, Value[]>, key: Key, value: Value): void => {
  const list = lists.get(key);
  if (list) list.push(value);
  else lists.set(key, [value]);
};

type Entries = ReadonlyMap<string, readonly AircraftConfigFile[]>;

/** Returns null when several add-ons have different versions of this file: it is unknown which one the simulator uses. */
const usableConfig = (entries: Entries, key: string): AircraftConfig | null => {
  const [first, ...others] = entries.get(key) ?? [];
  if (!first) return null;
  const content = others.length > 0 && JSON.stringify(first.data);
  return others.every(({ data }) => JSON.stringify(data) === content) ? first.data : null;
};

const createChains = (entries: Entries, findCatalogueIds: FindCatalogueIds, rules: readonly AircraftOriginRule[]) => {
  const rulesAt = (key: string): readonly AircraftOriginRule[] => {
    const own = rules.filter(({ presetFamily, originVfs }) => !presetFamily && originVfs === key);
    if (own.length > 0 || !key.endsWith('/config/aircraft.cfg')) return own;
    const family = path.posix.dirname(path.posix.dirname(path.posix.dirname(key)));
    return rules.filter(({ presetFamily, originVfs }) => presetFamily && originVfs === family);
  };

  const follow = (from: string, visited: Set<string>): Chain => {
    const lost: Chain = { ids: [], originVfs: from, rules: [] };
    if (visited.has(from) || visited.size >= MAX_CHAIN) return lost;
    visited.add(from);
    const config = usableConfig(entries, from);
    if (!config) return lost;

    const base = config.variation?.base_container || config.livery?.base_container;
    if (base) {
      const target = vfsPath(`${path.posix.dirname(from)}/${base}/aircraft.cfg`);
      if (!target.startsWith('simobjects/')) return lost;
      const standIns = rules.filter(({ allowMissingOriginal, originVfs }) => allowMissingOriginal && originVfs === target);
      return entries.has(target) || standIns.length === 0
        ? follow(target, visited)
        : { ids: unique(standIns.map((rule) => rule.aircraftId)), originVfs: target, rules: standIns };
    }

    const titles = listAircraftTitles(config);
    const applied = titles.length > 0 ? rulesAt(from) : [];
    const { atc_type: atcType, atc_model: atcModel } = config.general ?? {};
    const found = titles.flatMap((title) => findCatalogueIds({ title, atcType, atcModel }));
    const ids = unique([...found, ...applied.map(({ aircraftId }) => aircraftId)]);
    return { ids, originVfs: from, rules: applied };
  };
  return follow;
};

/**
 * Returns the tags of all parts of an aircraft variant, which the simulator calls a preset. Inherited parts are included. A
 * livery fits a variant only if the variant has all tags that the livery requires.
 */
const collectTags = (entries: Entries, preset: string): ReadonlySet<string> => {
  const tags = new Set<string>();
  const visited = new Set<string>();
  const visit = (folder: string): void => {
    if (visited.has(folder) || visited.size >= MAX_TAG_FOLDERS) return;
    visited.add(folder);
    // `name` is a path from the simulator's root if it begins with `simobjects/`, otherwise from the folder `from`.
    const visitNamed = (name: string | undefined, from: string): void => {
      if (!name) return;
      const named = vfsPath(name).replace(/\/$/, '');
      visit(named.startsWith('simobjects/') ? named : vfsPath(`${from}/${named}`));
    };
    const attachment = usableConfig(entries, `${folder}/attachment.cfg`);
    for (const tag of Object.values(attachment?.tags ?? {})) tags.add(tag.toLowerCase());
    visitNamed(attachment?.inherit?.base, folder);
    const parts = usableConfig(entries, `${folder}/config/attached_objects.cfg`) ?? {};
    for (const { attachment_root } of Object.values(parts)) visitNamed(attachment_root, `${folder}/config`);
  };
  visit(preset);
  return tags;
};

const readLivery = (entries: Entries, key: string, presets: readonly Preset[]): Livery => {
  const config = usableConfig(entries, key);
  if (!config) return { choices: [] };
  const container = before(key, '/liveries/');
  const requiredTags = (config.selection?.required_tags ?? '')
    .toLowerCase()
    .split(',')
    .flatMap((tag) => tag.trim() || []);
  const files = (entries.get(key) ?? []).slice(0, 1).map((file) => file.path);
  const choices = presets
    .filter((preset) => preset.container === container && requiredTags.every((tag) => preset.tags.has(tag)))
    .map((preset) => ({ ...preset, configs: [...files, ...preset.configs] }));
  return { container, requiredTags, choices };
};

const combine = (chains: readonly Chain[]): AircraftEvidence => {
  const originIds = unique(chains.flatMap(({ rules }) => rules.map(({ aircraftId }) => aircraftId)));
  return {
    ids: unique(chains.flatMap(({ ids }) => ids)),
    unresolved: chains.length === 0 || chains.some(({ ids }) => ids.length === 0),
    ...(originIds.length > 0 && { originIds }),
  };
};

/** Returns the livery's folder from `simobjects/` on, without the drive and the file name that the simulator sometimes adds. */
const liveryFolderOf = ({ liveryFolder }: AircraftIdentity): string => {
  const folder = vfsPath(liveryFolder ?? '');
  const start = folder.indexOf('simobjects/');
  return folder
    .slice(Math.max(0, start))
    .replace(/\/livery\.cfg$/, '')
    .replace(/\/$/, '');
};

/** Finds the aircraft on which each configuration file is based. At each `yield`, this thread can do other work. */
function* graphSteps(
  files: readonly AircraftConfigFile[],
  findCatalogueIds: FindCatalogueIds,
  rules: readonly AircraftOriginRule[],
): Generator<void, AircraftGraph> {
  let work = 0;
  const entries = new Map<string, AircraftConfigFile[]>();
  for (const file of files) {
    addTo(entries, vfsPath(file.vfs), file);
    work += 1;
    if (work % 64 === 0) yield;
  }

  const follow = createChains(entries, findCatalogueIds, rules);
  const byTitle = new Map<string, Candidate[]>();
  const presets: Preset[] = [];
  for (const [key, carriers] of entries) {
    if (!key.endsWith('/aircraft.cfg')) continue;
    const visited = new Set<string>();
    const chain = follow(key, visited);
    const configs = [...visited].flatMap((seen) => entries.get(seen)?.map((file) => file.path) ?? seen);
    for (const title of carriers.flatMap(({ data }) => listAircraftTitles(data)))
      addTo(byTitle, title, { ...chain, title, configs });
    const config = key.includes('/presets/') ? usableConfig(entries, key) : null;
    if (config) {
      const presetVfs = key.replace(/(\/config)?\/aircraft\.cfg$/, '');
      const known = { container: before(key, '/presets/'), presetVfs, tags: collectTags(entries, presetVfs) };
      presets.push(...listAircraftTitles(config).map((title) => ({ ...chain, ...known, title, configs })));
    }
    work += 1;
    if (work % 32 === 0) yield;
  }

  const liveries = new Map<string, Livery>();
  for (const key of entries.keys()) {
    if (!key.endsWith('/livery.cfg') || !key.includes('/liveries/')) continue;
    liveries.set(path.posix.dirname(key), readLivery(entries, key, presets));
    work += 1;
    if (work % 32 === 0) yield;
  }

  const select = (identity: AircraftIdentity): InstalledAircraftMatches => {
    const folder = liveryFolderOf(identity);
    const livery = liveries.get(folder);
    if (!livery) {
      const candidates = byTitle.get(identity.title ?? '') ?? [];
      return { source: candidates.length > 0 ? 'title' : 'none', folder, candidates };
    }
    const { choices, ...details } = livery;
    const sameTitle = choices.filter(({ title }) => title === identity.title);
    return { source: 'livery', folder, ...details, candidates: sameTitle.length > 0 ? sameTitle : choices };
  };
  return {
    lookup: (identity) => {
      const { source, candidates } = select(identity);
      return source === 'none' ? null : combine(candidates);
    },
    describe: (identity) => structuredClone(select(identity)),
    candidateCount: new Set([...byTitle.values()].flat().flatMap(({ ids }) => ids)).size,
  };
}

/** Builds the graph in small steps, since telemetry and the page's calls are handled in the same thread. */
export const buildAircraftGraphAsync = async (
  files: readonly AircraftConfigFile[],
  findCatalogueIds: FindCatalogueIds,
): Promise<AircraftGraph> => {
  const steps = graphSteps(files, findCatalogueIds, AIRCRAFT_ORIGIN_RULES);
  for (;;) {
    const step = steps.next();
    if (step.done) return step.value;
    await nextTurn();
  }
};
