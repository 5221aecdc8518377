/** Says which aircraft of the catalogue flies in the simulator, and remembers titles that it has recognised. */
import path from 'node:path';
import type { PageCallHandlers } from '../../../bridge/pageApis.ts';
import type { ReferenceQueries } from '../../../reference/referenceQueries.ts';
import type { AircraftMatch, CatalogueAircraft } from '../../../rules/records/aircraft.ts';
import type { Clock } from '../../clock.ts';
import type { Diagnostics } from '../../diagnostics/diagnostics.ts';
import { pendingDiagnosticId } from '../../diagnostics/failedServerCalls.ts';
import type { PushToWindow } from '../../handlers.ts';
import {
  type AircraftIdentity,
  type KnownAircraftTitle,
  registrySeed,
  resolveAircraftIdentity,
} from './aircraftIdentityRules.ts';
import { type AircraftIndex, createAircraftIndexService } from './aircraftIndex.ts';
import { discoverAircraftRoots } from './simulatorAddOnFolders.ts';

type Text = string | null | undefined;

interface AircraftRecognition {
  readonly matchAircraftAtcType: (
    atcType?: Text,
    title?: Text,
    atcModel?: Text,
    liveryName?: Text,
    liveryFolder?: Text,
  ) => AircraftMatch;
  /** Reads the installed aircraft in the background, once. */
  readonly startAircraftIndex: () => void;
  readonly handlers: Pick<PageCallHandlers, 'aircraft:match-atc-type'>;
}

interface RecognitionServices {
  readonly reference: Pick<ReferenceQueries, 'aircraft' | 'getAircraftMatchingDb'>;
  readonly diagnostics: { readonly localDiagnostics: Pick<Diagnostics['localDiagnostics'], 'record'> };
  readonly userData: string;
  readonly env: Readonly<Record<string, string | undefined>>;
  readonly pushToWindow: PushToWindow;
  readonly clock: Pick<Clock, 'now'>;
}

/**
 * How many conflicts are remembered as reported. A conflict that has been dropped from the list is
 * recorded again if it recurs.
 */
const MAX_REPORTED = 500;

/** In characters. No real title is longer, and longer ones would only fill the disk. */
const LONGEST_TITLE = 256;

/**
 * The texts are empty rather than missing, and `notice` is left out entirely if there is none.
 */
const noMatch = (notice: AircraftMatch['notice']): AircraftMatch => ({
  matched: false,
  display_name: '',
  category: '',
  engine_count: 1,
  aircraft_id: '',
  score: 0,
  ...(notice && { notice }),
});

/**
 * The score is 1 or 0, with nothing between: an aircraft is either identified or not. A catalogue
 * entry without an engine count is taken to have one engine.
 */
const matchOf = ({ display_name, category, engine_count, aircraft_id }: CatalogueAircraft): AircraftMatch => ({
  matched: true,
  display_name,
  category,
  engine_count: engine_count ?? 1,
  aircraft_id,
  score: 1,
});

/**
 * Matching works even before `startAircraftIndex` is called: it then relies on the stored titles
 * and the fixed signatures alone, and stores new titles at once.
 */
export const createAircraftRecognition = (services: RecognitionServices): AircraftRecognition => {
  const { reference, diagnostics, userData, env, pushToWindow, clock } = services;
  let aircraftIndex: AircraftIndex | null = null;

  // Reads the table anew at each call, so a title that was just stored already counts in the next
  // match.
  const readAircraftRegistry = (): readonly KnownAircraftTitle[] =>
    reference
      .getAircraftMatchingDb()
      .prepare<[], KnownAircraftTitle>('SELECT title, atcType, atcModel, aircraft_id FROM aircraft_matching')
      .all();

  const learn = ({ title, atcType = null, atcModel = null }: AircraftIdentity, aircraftId: string): void => {
    // No title is stored before all installed files are read, because they might still show that this is another aircraft.
    if (aircraftIndex && !aircraftIndex.ready) return;
    if (title && title.length > LONGEST_TITLE) return;
    // A title that is already there gets the new aircraft, type and model but keeps its
    // `engineType`, which the update leaves out. A new title gets NULL there.
    try {
      reference
        .getAircraftMatchingDb()
        .prepare(
          `INSERT INTO aircraft_matching (title, atcType, atcModel, engineType, aircraft_id, snapshot_id, capturedAt)
           VALUES (?, ?, ?, NULL, ?, 'wl-app-auto', ?)
           ON CONFLICT (title) DO UPDATE SET aircraft_id = excluded.aircraft_id, atcType = excluded.atcType,
             atcModel = excluded.atcModel, snapshot_id = excluded.snapshot_id, capturedAt = excluded.capturedAt`,
        )
        .run(title, atcType, atcModel, aircraftId, new Date(clock.now()).toISOString());
    } catch (error) {
      // The game can do without the stored title: the aircraft is recognised in the same way the next time.
      console.error('[aircraft] a title can not be stored', error);
    }
  };

  /** The reported conflicts, the oldest first. In a conflict, an aircraft's title and files name different aircraft. */
  const aircraftIndexConflictKeys = new Set<string>();
  // The key covers the whole identity, so the same title with another livery is a conflict of its
  // own, while repeated matches of one aircraft are recorded once.
  const reportConflict = (identity: AircraftIdentity, registryId: string, indexIds: readonly string[]): void => {
    const correlation_id = pendingDiagnosticId(JSON.stringify(identity));
    if (aircraftIndexConflictKeys.has(correlation_id)) return;
    // A set yields its members in the order of insertion, so the first is the oldest. When the
    // 501st conflict arrives, the first is removed and the size stays at 500.
    const [oldest] = aircraftIndexConflictKeys;
    if (oldest && aircraftIndexConflictKeys.size >= MAX_REPORTED) aircraftIndexConflictKeys.delete(oldest);
    aircraftIndexConflictKeys.add(correlation_id);
    // Many ids could make the record long, so the list is cut at 96 characters. Sixteen ids of
    // five characters, such as "AL011/AL022/…", take 95 and still fit.
    const context = { registry_id: registryId, index_ids: indexIds.join('/').slice(0, 96) };
    diagnostics.localDiagnostics.record({ event: 'AIRCRAFT_INDEX_CONFLICT', correlation_id, context });
  };

  // Looks up what the installed files say, lets `resolveAircraftIdentity` weigh that against the
  // stored titles, and turns the outcome into a match or a notice. Storing the title happens
  // inside that call, through `learn`.
  const matchAircraftAtcType: AircraftRecognition['matchAircraftAtcType'] = (...texts) => {
    // Null becomes undefined, so a null and a missing text give the same JSON and therefore the
    // same conflict key. `learn` turns a missing type or model back into null for the database.
    const [atcType, title, atcModel, liveryName, liveryFolder] = texts.map((text) => text ?? undefined);
    const identity: AircraftIdentity = { atcType, title, atcModel, liveryName, liveryFolder };
    if (!title?.trim()) return noMatch('waiting');
    // Null as long as the index hasn't been started or is still reading. The decision then rests
    // on title, type and model.
    const evidence = aircraftIndex?.lookup(identity) ?? null;
    const { aircraft, conflict } = resolveAircraftIdentity(identity, readAircraftRegistry(), evidence, {
      findType: reference.aircraft.getById,
      learn: (id) => learn(identity, id),
    });
    // A conflict without an aircraft means that the reports contradict each other too much to
    // choose. If the index hasn't been started, the notice is "scanning".
    if (!aircraft) return noMatch(conflict ? 'conflict' : (aircraftIndex?.notice(identity) ?? 'scanning'));
    // Here the title, type and model have prevailed over the files. The player gets a normal
    // match, and only the diagnostics show the disagreement.
    if (conflict) reportConflict(identity, aircraft.aircraft_id, evidence?.ids ?? []);
    return matchOf(aircraft);
  };

  /** Returns a function that finds the catalogue ids of an aircraft. That function reads the list of known titles only once. */
  const createSeed = () => {
    // Filled at the first call rather than at creation. Titles stored after that don't reach this
    // function.
    let known: { readonly registry: readonly KnownAircraftTitle[]; readonly ids: ReadonlySet<string> } | undefined;
    return (identity: AircraftIdentity): readonly string[] => {
      known ??= {
        registry: readAircraftRegistry(),
        ids: new Set(reference.aircraft.getAll().map(({ aircraft_id }) => aircraft_id)),
      };
      const { registry, ids } = known;
      // A stored title can name an aircraft that the catalogue doesn't contain. Such an id is
      // dropped, and the list is then empty.
      return registrySeed(identity, registry).filter((id) => ids.has(id));
    };
  };

  return {
    matchAircraftAtcType,
    startAircraftIndex: () => {
      // Once this is assigned, `learn` stores nothing until the index is ready. Later calls find
      // the index here and start no second search.
      aircraftIndex ??= createAircraftIndexService({
        cachePath: path.join(userData, 'aircraft-index.json'),
        roots: () => discoverAircraftRoots(env),
        seed: createSeed(),
        // Also sent after a failed search, because the notice then changes from "scanning" to
        // "unrecognized".
        updated: () => pushToWindow('aircraft:index-updated'),
        logger: console,
      });
      // Nobody waits for the result; the window learns of it through the message above.
      void aircraftIndex.start();
    },
    handlers: { 'aircraft:match-atc-type': matchAircraftAtcType },
  };
};
