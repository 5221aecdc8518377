/** Which aircraft of the catalogue the configuration files of the installed add-ons lead to, by title and by livery. */
import path from 'node:path';
import { setImmediate as nextTurn } from 'node:timers/promises';
import { type AircraftConfig, titlesOf, vfsPath } from './aircraftConfig.ts';
import type { AircraftEvidence, AircraftIdentity } from './identityRules.ts';
import { AIRCRAFT_ORIGIN_RULES, type AircraftOriginRule } from './originRules.ts';

export interface ConfigFile {
  /** Where it lies on this machine. */
  readonly path: string;
  /** Within its package, which is its place in the simulator's file system. */
  readonly vfs: string;
  readonly data: AircraftConfig;
}

/** The catalogue ids that a title stands for by itself. */
export type Seed = (identity: Pick<AircraftIdentity, 'title' | 'atcType' | 'atcModel'>) => readonly string[];

/** Where the way from a file to its base aircraft ended. */
interface Chain {
  /** Empty when it could not be followed. */
  readonly ids: readonly string[];
  readonly originVfs: string;
  readonly rules: readonly AircraftOriginRule[];
}

interface Candidate extends Chain {
  readonly title: string;
  /** Every file on the way. */
  readonly configs: readonly string[];
}

interface Preset extends Candidate {
  readonly container: string;
  readonly presetVfs: string;
  readonly tags: ReadonlySet<string>;
}

interface Livery {
  /** Both only when its file could be used. */
  readonly container?: string;
  readonly requiredTags?: readonly string[];
  readonly choices: readonly Preset[];
}

export interface AircraftDescription extends Omit<Livery, 'choices'> {
  readonly source: 'livery' | 'title' | 'none';
  readonly folder: string;
  readonly candidates: readonly Candidate[];
}

export interface AircraftGraph {
  /** Null: nothing is known of this aircraft. */
  lookup(identity: AircraftIdentity): AircraftEvidence | null;
  /** For whoever wants to know why. */
  describe(identity: AircraftIdentity): AircraftDescription;
  /** Distinct ids that a title leads to. */
  readonly candidateCount: number;
}

/** Add-ons may name each other in a circle. */
const MAX_CHAIN = 64;
const MAX_TAG_FOLDERS = 512;

const unique = <Value>(values: Iterable<Value>): readonly Value[] => [...new Set(values)];
const before = (text: string, part: string): string => text.slice(0, text.indexOf(part));
const addTo = <Key, Value>(lists: Map<Key, Value[]>, key: Key, value: Value): void => {
  const list = lists.get(key);
  if (list) list.push(value);
  else lists.set(key, [value]);
};

type Entries = ReadonlyMap<string, readonly ConfigFile[]>;

/** Packages that disagree about a file leave nobody knowing which of them the simulator takes. */
const usableConfig = (entries: Entries, key: string): AircraftConfig | null => {
  const [first, ...others] = entries.get(key) ?? [];
  if (!first) return null;
  const content = others.length > 0 && JSON.stringify(first.data);
  return others.every(({ data }) => JSON.stringify(data) === content) ? first.data : null;
};

const createChains = (entries: Entries, seed: Seed, rules: readonly AircraftOriginRule[]) => {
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

    const titles = titlesOf(config);
    const applied = titles.length > 0 ? rulesAt(from) : [];
    const { atc_type: atcType, atc_model: atcModel } = config.general ?? {};
    const seeds = titles.flatMap((title) => seed({ title, atcType, atcModel }));
    const ids = unique([...seeds, ...applied.map(({ aircraftId }) => aircraftId)]);
    return { ids, originVfs: from, rules: applied };
  };
  return follow;
};

/** What a preset is fitted with, its own parts and those of the folders that it builds on. */
const collectTags = (entries: Entries, preset: string): ReadonlySet<string> => {
  const tags = new Set<string>();
  const visited = new Set<string>();
  const visit = (folder: string): void => {
    if (visited.has(folder) || visited.size >= MAX_TAG_FOLDERS) return;
    visited.add(folder);
    // A name begins at the root of the simulator's files, or where the file lies that says it.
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

/** Whatever the simulator puts before the folder, and whether or not it names the file in it. */
const liveryFolderOf = ({ liveryFolder }: AircraftIdentity): string => {
  const folder = vfsPath(liveryFolder ?? '');
  const start = folder.indexOf('simobjects/');
  return folder
    .slice(Math.max(0, start))
    .replace(/\/livery\.cfg$/, '')
    .replace(/\/$/, '');
};

/** Builds the graph in small steps: at every `yield` others may have their turn. */
function* graphSteps(
  files: readonly ConfigFile[],
  seed: Seed,
  rules: readonly AircraftOriginRule[],
): Generator<void, AircraftGraph> {
  let work = 0;
  const entries = new Map<string, ConfigFile[]>();
  for (const file of files) {
    addTo(entries, vfsPath(file.vfs), file);
    work += 1;
    if (work % 64 === 0) yield;
  }

  const follow = createChains(entries, seed, rules);
  const byTitle = new Map<string, Candidate[]>();
  const presets: Preset[] = [];
  for (const [key, carriers] of entries) {
    if (!key.endsWith('/aircraft.cfg')) continue;
    const visited = new Set<string>();
    const chain = follow(key, visited);
    const configs = [...visited].flatMap((seen) => entries.get(seen)?.map((file) => file.path) ?? seen);
    for (const title of carriers.flatMap(({ data }) => titlesOf(data))) addTo(byTitle, title, { ...chain, title, configs });
    const config = key.includes('/presets/') ? usableConfig(entries, key) : null;
    if (config) {
      const presetVfs = key.replace(/(\/config)?\/aircraft\.cfg$/, '');
      const known = { container: before(key, '/presets/'), presetVfs, tags: collectTags(entries, presetVfs) };
      presets.push(...titlesOf(config).map((title) => ({ ...chain, ...known, title, configs })));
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

  const select = (identity: AircraftIdentity): AircraftDescription => {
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

/** Beside the telemetry and the page, which share this thread. */
export const buildAircraftGraphAsync = async (files: readonly ConfigFile[], seed: Seed): Promise<AircraftGraph> => {
  const steps = graphSteps(files, seed, AIRCRAFT_ORIGIN_RULES);
  for (;;) {
    const step = steps.next();
    if (step.done) return step.value;
    await nextTurn();
  }
};
