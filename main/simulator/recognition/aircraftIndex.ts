/** Reads in the background which aircraft are installed in the simulator, and then finds them by title and livery. */
import { errorText } from '../../errorText.ts';
import type { AircraftEvidence, AircraftIdentity } from './aircraftIdentityRules.ts';
import { type AircraftIndexCache, EMPTY_AIRCRAFT_INDEX_CACHE, readCache, writeAircraftIndex } from './installedAircraftCache.ts';
import {
  type AircraftGraph,
  buildAircraftGraphAsync,
  type FindCatalogueIds,
  type InstalledAircraftMatches,
} from './linksFromLiveriesToAircraft.ts';
import { type ScanFailure, type ScanStats, scanAircraftIndex } from './scanInstalledAircraft.ts';

interface IndexDiagnostics {
  /** "partial": some folder couldn't be read. "failed": no installed aircraft could be read. */
  readonly phase: 'idle' | 'discovering' | 'scanning' | 'graph' | 'complete' | 'partial' | 'failed';
  readonly roots: readonly string[];
  readonly failures: readonly ScanFailure[];
  readonly packages: number;
  readonly configs: number;
  readonly candidateCount: number;
  readonly stats: ScanStats | null;
  readonly error?: string;
}

interface AircraftIndexServices {
  readonly cachePath: string;
  readonly roots: () => Promise<readonly string[]>;
  readonly seed: FindCatalogueIds;
  /** Called when the installed aircraft have been read, or when reading them has failed. */
  readonly updated: () => void;
  readonly logger: Pick<Console, 'info' | 'warn'>;
  /** Called whenever the diagnostics change. */
  readonly progress?: (diagnostics: IndexDiagnostics) => void;
  readonly scan?: typeof scanAircraftIndex;
}

export interface AircraftIndex {
  /** Reads the installed aircraft, but only at the first call. Resolves when the result has also been stored on disk. */
  start(): Promise<void>;
  readonly ready: boolean;
  /**
   * Returns what the installed files say about an aircraft. Returns null until all files have been read, and if no file mentions
   * the aircraft.
   */
  lookup(identity: AircraftIdentity): AircraftEvidence | null;
  describe(identity: AircraftIdentity): InstalledAircraftMatches | null;
  /** Says why an aircraft wasn't recognised. */
  notice(identity: AircraftIdentity): 'waiting' | 'scanning' | 'unrecognized';
  diagnostics(): IndexDiagnostics;
}

export const createAircraftIndexService = (services: AircraftIndexServices): AircraftIndex => {
  const { cachePath, seed, logger, progress, scan = scanAircraftIndex } = services;
  let state: IndexDiagnostics = {
    phase: 'idle',
    roots: [],
    failures: [],
    packages: 0,
    configs: 0,
    candidateCount: 0,
    stats: null,
  };
  let graph: AircraftGraph | null = null;
  let ready = false;
  let running: Promise<void> | null = null;

  const note = (change: Partial<IndexDiagnostics>): void => {
    state = { ...state, ...change };
    try {
      progress?.(state);
    } catch {
      // An error in `progress` doesn't stop the search for installed aircraft.
    }
  };

  const readPackages = async (known: AircraftIndexCache, roots: readonly string[]): Promise<AircraftIndexCache> => {
    if (roots.length === 0) return { ...known, packages: known.packages.map((entry) => ({ ...entry, available: false })) };
    const { cache, stats, failures } = await scan(roots, known, progress && { progress: note });
    note({ stats, failures });
    logger.info('[aircraft-index]', { ...stats, failures: failures.length });
    return cache;
  };

  /** Reads the installed aircraft, and returns what is to be stored for the next start. */
  const build = async (): Promise<AircraftIndexCache> => {
    note({ phase: 'discovering' });
    const known = await readCache(cachePath);
    const roots = await services.roots();
    note({ phase: 'scanning', roots });
    const cache = await readPackages(known, roots);
    note({ phase: 'graph', packages: cache.packages.length, configs: cache.packages.flatMap(({ files }) => files).length });
    const installed = cache.packages.flatMap(({ available, files }) => (available ? files : []));
    graph = await buildAircraftGraphAsync(installed, seed);
    const { candidateCount } = graph;
    if (roots.length === 0) note({ phase: 'failed', candidateCount, error: 'MSFS_INSTALL_PATH_NOT_FOUND' });
    else note({ phase: state.failures.length > 0 ? 'partial' : 'complete', candidateCount });
    return cache;
  };

  const run = async (): Promise<void> => {
    let cache = EMPTY_AIRCRAFT_INDEX_CACHE;
    try {
      cache = await build();
    } catch (error) {
      graph = null;
      note({ phase: 'failed', error: errorText(error) });
      logger.warn('[aircraft-index] startup scan failed; retaining registry recognition', error);
    }
    ready = true;
    services.updated();
    if (!graph) return;
    await writeAircraftIndex(cachePath, cache).catch((error) => logger.warn('[aircraft-index] cache write failed', error));
  };

  return {
    start: () => {
      running ??= run();
      return running;
    },
    get ready() {
      return ready;
    },
    lookup: (identity) => graph?.lookup(identity) ?? null,
    describe: (identity) => graph?.describe(identity) ?? null,
    notice: ({ title }) => (title?.trim() ? (ready ? 'unrecognized' : 'scanning') : 'waiting'),
    diagnostics: () => structuredClone(state),
  };
};
