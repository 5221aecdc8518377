/** Remembers which account owns the save. The program keeps only one save, and another player may sign in. */
import { createHash } from 'node:crypto';
import { existsSync } from 'node:fs';
import path from 'node:path';
import type { Database } from 'better-sqlite3';
import type { AccountReconcileResult } from '../../bridge/accountAndItsSave.ts';
import type { RequestContext, RequestContextService } from '../accountAndSaveOfRequest.ts';
import { type Fields, fieldsOf } from '../readUntypedValues.ts';
import { writeFileAtomicSync } from '../writeFileAtomic.ts';
import { bootstrapGameProgress, progressEpoch, readValueHiddenFromPage, writeValueHiddenFromPage } from './gameProgressValues.ts';
import { moveFolderAway, readFileDespitePermissions, runOrThrowFileUnavailable } from './makeFilesAccessible.ts';
import type { SaveDatabaseAccess } from './saveDatabaseAccess.ts';
import { SAVE_NAMES, type SaveName } from './saveFiles.ts';

/** What the stored sign-in says about the account. */
export interface SignedInAccount {
  readonly google_sub: string;
  /** Absent until the server has sent the account's id. */
  readonly account_id?: number;
}

export interface AccountSaveOwnership {
  /**
   * Returns the scope of the signed-in account: a string that identifies the account, such as "account:7". Returns null when
   * nobody is signed in.
   */
  currentAccountScope(): string | null;
  loadAccountOwnerSnapshot(): { readonly accountId: string } | null;
  /**
   * Returns the scope of the account that owns the save. Throws `FileUnavailableError` when the owner file can't be read just
   * now.
   */
  loadAccountOwner(): string | null;
  /** Whether the signed-in account owns the save. */
  ownsCanonicalSave(): boolean;
  /** Whether no account has ever owned the save: it is new, or was made before there were accounts. */
  hasNeverHadOwner(): boolean;
  /** Returns the account id of this player, or undefined when the save belongs to somebody else. */
  findOwnersId(googleSub: string): number | undefined;
  /** To be called only after the save was brought in line with the server's data for the signed-in account. */
  saveAccountOwner(): void;
  /**
   * To be called when the program starts. Corrects the owner file if the save itself names another owner, and returns the
   * databases that belong to another account.
   */
  believeSave(save: SaveDatabases): readonly SaveName[];
  /**
   * Marks the save as belonging to nobody. To be called just before another account's save is replaced. The returned function
   * restores the owner, if the save was left untouched after all.
   */
  disownReplacedSave(): () => void;
}

type SaveDatabases = Pick<SaveDatabaseAccess, 'getGameStateDb' | 'getFlightLogDb'>;

const DISOWNED = '{}';
const SCOPE = 'account:';
/** The key under which the save itself names its owner. */
const OWNER_KEY = '@owner';

/**
 * Decides who owns the save. The owner file and both databases name an owner. If they disagree, the owner that two of them name
 * is right. For example, the owner file is wrong after the save was copied from another computer.
 */
const findOwner = (file: string | null, game: string | null, logMark: number | null): string | null => {
  const isOfLog = (scope: string | null): boolean => scope !== null && markOf(scope) === logMark;
  // Flight logs of earlier versions name no owner.
  return game !== null && (logMark === null || isOfLog(game) || !isOfLog(file)) ? game : file;
};

const markOf = (text: string): number => createHash('sha256').update(text).digest().readInt32BE();

/**
 * Reads the owner that `game_state.db` names. A checksum is stored with the owner, because one wrong letter could otherwise name
 * another account. Earlier versions wrote no checksum.
 */
const readWord = (db: Database): string | null => {
  const [scope = '', mark] = readValueHiddenFromPage(db, OWNER_KEY)?.split(' ') ?? [];
  return mark === undefined || mark === `${markOf(scope)}` ? accountScope(Number(scope.replace(SCOPE, ''))) : null;
};
const writeWord = (db: Database, scope: string | null): void =>
  writeValueHiddenFromPage(db, OWNER_KEY, scope && `${scope} ${markOf(scope)}`);

/**
 * Reads the hash of the owner from two unused numbers in the flight log's header. The second number is the checksum of the first.
 */
const readMark = (log: Database): number | null => {
  const [mark, proof] = ['user_version', 'application_id'].map((name) => Number(log.pragma(name, { simple: true })));
  return mark !== undefined && proof === markOf(`${mark}`) ? mark : null;
};
const writeMark = (log: Database, scope: string | null): void => {
  const mark = scope === null ? 0 : markOf(scope);
  log.pragma(`user_version = ${mark}`);
  log.pragma(`application_id = ${scope === null ? 0 : markOf(`${mark}`)}`);
};

export const createAccountSaveOwnership = (
  userData: string,
  loadAuthData: () => SignedInAccount | null,
): AccountSaveOwnership => {
  const ACCOUNT_OWNER_PATH = path.join(userData, 'account_owner.json');
  const currentAccountScope = () => accountScope(loadAuthData()?.account_id);
  // The owner file is read only once, because a short failure of the disk could make it look missing. Nothing else writes it.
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
      // A save that is half replaced belongs to nobody.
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
      // The file isn't deleted: without it, a half-replaced save would look like one that has never had an owner.
      writeOwner(DISOWNED);
      return () => writeOwner(text);
    },
  };
};

const accountScope = (accountId: unknown): string | null =>
  Number.isSafeInteger(accountId) && Number(accountId) > 0 ? `${SCOPE}${accountId}` : null;

/** Returns null when the file is missing. */
const readSmallFile = (file: string): string | null =>
  runOrThrowFileUnavailable(file, () => {
    moveFolderAway(file, Date.now());
    return existsSync(file) ? readFileDespitePermissions(file).toString() : null;
  });

const readOwnerRecord = (text: string | null): Fields => {
  try {
    return fieldsOf(JSON.parse(text ?? ''));
  } catch {
    // If the file is damaged, it names no owner, and the next sign-in decides who owns the save.
    return {};
  }
};

export interface LastReconciledAccountTracker {
  /**
   * Returns which account and save were last reconciled with the server, or null before the first reconciliation. Another account
   * may have signed in since.
   */
  reconciledAccountContext(): RequestContext | null;
  /**
   * To be called at the end of each reconciliation. Stores the owner in the save, and returns the result for the page. `legacy`
   * holds entries for `game_progress` that older versions have left in the page's `localStorage`.
   */
  accountSaveResult(switched: boolean, restored: boolean, legacy: unknown, adoptLegacy: boolean): AccountReconcileResult;
}

export const createLastReconciledAccountTracker = (
  save: SaveDatabases,
  requestContext: Pick<RequestContextService, 'current'>,
): LastReconciledAccountTracker => {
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
