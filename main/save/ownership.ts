/** Whose save this is. The program keeps one save, and whoever signs in may be somebody else. */
import { createHash } from 'node:crypto';
import { existsSync } from 'node:fs';
import path from 'node:path';
import type { Database } from 'better-sqlite3';
import type { AccountReconcileResult } from '../../bridge/auth.ts';
import type { RequestContext, RequestContextService } from '../requestContext.ts';
import { type Fields, fieldsOf } from '../untypedFields.ts';
import { writeFileAtomicSync } from '../writeFileAtomic.ts';
import { aboutFile, moveFolderAway, readLockedFile } from './fileAccess.ts';
import { bootstrapGameProgress, progressEpoch, readPrivateProgress, writePrivateProgress } from './gameProgress.ts';
import { SAVE_NAMES, type SaveName } from './saveFiles.ts';
import type { SaveStore } from './saveStore.ts';

/** What the stored sign-in says of the account. */
export interface SignedInAccount {
  readonly google_sub: string;
  /** Absent until the server has named the account. */
  readonly account_id?: number;
}

export interface SaveOwnership {
  /** Such as "account:7", by which everything of an account is known in this process. Null: nobody is signed in. */
  currentAccountScope(): string | null;
  loadAccountOwnerSnapshot(): { readonly accountId: string } | null;
  /** The scope of the account to which the save belongs. Raises `FileUnavailable` when it can't be read just now. */
  loadAccountOwner(): string | null;
  /** Whether that is the signed-in account. */
  ownsCanonicalSave(): boolean;
  /** So it is with a save from before there were accounts, and with a new one. */
  hasNeverHadOwner(): boolean;
  /** The server's number for this player. Undefined when the save belongs to somebody else. */
  findOwnersId(googleSub: string): number | undefined;
  /** Only once the save and the server's state of this account are one. */
  saveAccountOwner(): void;
  /** At the start, what the save says itself. Gives those of its databases that belong to somebody else. */
  believeSave(save: SaveDatabases): readonly SaveName[];
  /**
   * Just before another account's save is replaced: until the new one is whole, it belongs to nobody. What this gives
   * puts the owner back, for a save that was left untouched after all.
   */
  disownReplacedSave(): () => void;
}

type SaveDatabases = Pick<SaveStore, 'getGameStateDb' | 'getFlightLogDb'>;

const DISOWNED = '{}';
const SCOPE = 'account:';
/** In the save itself. */
const OWNER_KEY = '@owner';

/**
 * Three files say whose the save is, and any of them may be an older one, from when somebody else played here: what two say
 * is true. When the whole save comes from another computer, the file beside it is the one that is wrong.
 */
const findOwner = (file: string | null, game: string | null, logMark: number | null): string | null => {
  const isOfLog = (scope: string | null): boolean => scope !== null && markOf(scope) === logMark;
  // Logs of earlier versions say nothing.
  return game !== null && (logMark === null || isOfLog(game) || !isOfLog(file)) ? game : file;
};

const markOf = (text: string): number => createHash('sha256').update(text).digest().readInt32BE();

/** With a mark of its own, for a wrong letter must not make it the name of somebody else. Earlier versions wrote none. */
const readWord = (db: Database): string | null => {
  const [scope = '', mark] = readPrivateProgress(db, OWNER_KEY)?.split(' ') ?? [];
  return mark === undefined || mark === `${markOf(scope)}` ? accountScope(Number(scope.replace(SCOPE, ''))) : null;
};
const writeWord = (db: Database, scope: string | null): void =>
  writePrivateProgress(db, OWNER_KEY, scope && `${scope} ${markOf(scope)}`);

/** The log has two numbers to spare: the second one proves the first. */
const readMark = (log: Database): number | null => {
  const [mark, proof] = ['user_version', 'application_id'].map((name) => Number(log.pragma(name, { simple: true })));
  return mark !== undefined && proof === markOf(`${mark}`) ? mark : null;
};
const writeMark = (log: Database, scope: string | null): void => {
  const mark = scope === null ? 0 : markOf(scope);
  log.pragma(`user_version = ${mark}`);
  log.pragma(`application_id = ${scope === null ? 0 : markOf(`${mark}`)}`);
};

export const createSaveOwnership = (userData: string, loadAuthData: () => SignedInAccount | null): SaveOwnership => {
  const ACCOUNT_OWNER_PATH = path.join(userData, 'account_owner.json');
  const currentAccountScope = () => accountScope(loadAuthData()?.account_id);
  // Nobody else writes the file: read once, it can't be taken for missing when the disk fails for a moment.
  let owner: { readonly text: string | null } | undefined;
  const readOwner = () => {
    owner ??= { text: readSmallFile(ACCOUNT_OWNER_PATH) };
    return owner;
  };
  const writeOwner = (text: string) => {
    writeFileAtomicSync(ACCOUNT_OWNER_PATH, text);
    owner = { text };
  };
  const loadAccountOwner = () => accountScope(readOwnerRecord(readOwner().text).account_id);
  const ownsCanonicalSave = () => {
    const scope = currentAccountScope();
    return scope !== null && scope === loadAccountOwner();
  };
  return {
    currentAccountScope,
    loadAccountOwner,
    ownsCanonicalSave,
    hasNeverHadOwner: () => readOwner().text === null,
    findOwnersId: (googleSub) => {
      const { account_id, google_sub } = readOwnerRecord(readOwner().text);
      return google_sub === googleSub && accountScope(account_id) !== null ? Number(account_id) : undefined;
    },
    loadAccountOwnerSnapshot: () => {
      const accountId = loadAccountOwner();
      return accountId === null ? null : { accountId };
    },
    saveAccountOwner: () => {
      const { account_id, google_sub } = loadAuthData() ?? {};
      if (accountScope(account_id) === null) throw new Error('ACCOUNT_ID_UNCONFIRMED');
      writeOwner(JSON.stringify({ account_id, google_sub }));
    },
    believeSave: (save) => {
      // Half replaced, it is nobody's.
      if (readOwner().text === DISOWNED) return [];
      const file = loadAccountOwner();
      const game = readWord(save.getGameStateDb());
      const logMark = readMark(save.getFlightLogDb());
      const owner = findOwner(file, game, logMark);
      if (owner === null) return [];
      if (owner !== file) writeOwner(JSON.stringify({ account_id: Number(owner.replace(SCOPE, '')) }));
      const isForeign = {
        'game_state.db': game !== null && game !== owner,
        'flight_log.db': logMark !== null && logMark !== markOf(owner),
      };
      return SAVE_NAMES.filter((name) => isForeign[name]);
    },
    disownReplacedSave: () => {
      const { text } = readOwner();
      if (currentAccountScope() === null || ownsCanonicalSave() || text === null) return () => undefined;
      // Not deleted: what a change of account has left half done is no save from before the accounts.
      writeOwner(DISOWNED);
      return () => writeOwner(text);
    },
  };
};

const accountScope = (accountId: unknown): string | null =>
  Number.isSafeInteger(accountId) && Number(accountId) > 0 ? `${SCOPE}${accountId}` : null;

/** Null when there is none. */
const readSmallFile = (file: string): string | null =>
  aboutFile(file, () => {
    moveFolderAway(file, Date.now());
    return existsSync(file) ? readLockedFile(file).toString() : null;
  });

const readOwnerRecord = (text: string | null): Fields => {
  try {
    return fieldsOf(JSON.parse(text ?? ''));
  } catch {
    // Without an owner the save belongs to nobody, and the next sign-in settles whose it is.
    return {};
  }
};

export interface AccountReconciliation {
  /** In which the save was last brought in line with the signed-in account. Stale once the context has moved on. */
  reconciledAccountContext(): RequestContext | null;
  /** The end of every reconciliation. `legacy`: the progress that the page still keeps itself. */
  accountSaveResult(switched: boolean, restored: boolean, legacy: unknown, adoptLegacy: boolean): AccountReconcileResult;
}

export const createAccountReconciliation = (
  save: SaveDatabases,
  requestContext: Pick<RequestContextService, 'current'>,
): AccountReconciliation => {
  let reconciled: RequestContext | null = null;
  return {
    reconciledAccountContext: () => reconciled,
    accountSaveResult: (switched, restored, legacy, adoptLegacy) => {
      const progress = bootstrapGameProgress(save.getGameStateDb(), legacy, adoptLegacy);
      reconciled = requestContext.current();
      writeWord(save.getGameStateDb(), reconciled.accountId);
      writeMark(save.getFlightLogDb(), reconciled.accountId);
      return { switched, restored, progress, progressEpoch: progressEpoch(reconciled) };
    },
  };
};
