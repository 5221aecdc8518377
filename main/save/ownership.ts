/** Whose save this is. The program keeps one save, and whoever signs in may be somebody else. */
import { existsSync } from 'node:fs';
import path from 'node:path';
import type { Database } from 'better-sqlite3';
import type { AccountReconcileResult } from '../../bridge/auth.ts';
import type { RequestContext, RequestContextService } from '../requestContext.ts';
import { fieldsOf } from '../untypedFields.ts';
import { writeFileAtomicSync } from '../writeFileAtomic.ts';
import { aboutFile, moveFolderAway, readLockedFile } from './fileAccess.ts';
import { bootstrapGameProgress, progressEpoch, readPrivateProgress, writePrivateProgress } from './gameProgress.ts';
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
  /** Only once the save and the server's state of this account are one. */
  saveAccountOwner(): void;
  /** At the start: what the save says itself, for the file may have been lost or damaged since. */
  believeSave(db: Database): void;
  /**
   * Just before another account's save is replaced: until the new one is whole, it belongs to nobody. What this gives
   * puts the owner back, for a save that was left untouched after all.
   */
  disownReplacedSave(): () => void;
}

const DISOWNED = '{}';
/** In the save itself. */
const OWNER_KEY = '@owner';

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
  const loadAccountOwner = () => accountScope(readOwnerId(readOwner().text));
  const ownsCanonicalSave = () => {
    const scope = currentAccountScope();
    return scope !== null && scope === loadAccountOwner();
  };
  return {
    currentAccountScope,
    loadAccountOwner,
    ownsCanonicalSave,
    hasNeverHadOwner: () => readOwner().text === null,
    loadAccountOwnerSnapshot: () => {
      const accountId = loadAccountOwner();
      return accountId === null ? null : { accountId };
    },
    saveAccountOwner: () => {
      const { account_id, google_sub } = loadAuthData() ?? {};
      if (accountScope(account_id) === null) throw new Error('ACCOUNT_ID_UNCONFIRMED');
      writeOwner(JSON.stringify({ account_id, google_sub }));
    },
    believeSave: (db) => {
      const account_id = Number(readPrivateProgress(db, OWNER_KEY)?.replace('account:', ''));
      const scope = accountScope(account_id);
      // Half replaced, it is nobody's.
      if (scope !== null && scope !== loadAccountOwner() && readOwner().text !== DISOWNED)
        writeOwner(JSON.stringify({ account_id }));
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
  Number.isSafeInteger(accountId) && Number(accountId) > 0 ? `account:${accountId}` : null;

/** Null when there is none. */
const readSmallFile = (file: string): string | null =>
  aboutFile(file, () => {
    moveFolderAway(file, Date.now());
    return existsSync(file) ? readLockedFile(file).toString() : null;
  });

const readOwnerId = (text: string | null): unknown => {
  try {
    return fieldsOf(JSON.parse(text ?? '')).account_id;
  } catch {
    // Without an owner the save belongs to nobody, and the next sign-in settles whose it is.
    return null;
  }
};

export interface AccountReconciliation {
  /** In which the save was last brought in line with the signed-in account. Stale once the context has moved on. */
  reconciledAccountContext(): RequestContext | null;
  /** The end of every reconciliation. `legacy`: the progress that the page still keeps itself. */
  accountSaveResult(switched: boolean, restored: boolean, legacy: unknown, adoptLegacy: boolean): AccountReconcileResult;
}

export const createAccountReconciliation = (
  save: Pick<SaveStore, 'getGameStateDb'>,
  requestContext: Pick<RequestContextService, 'current'>,
): AccountReconciliation => {
  let reconciled: RequestContext | null = null;
  return {
    reconciledAccountContext: () => reconciled,
    accountSaveResult: (switched, restored, legacy, adoptLegacy) => {
      const progress = bootstrapGameProgress(save.getGameStateDb(), legacy, adoptLegacy);
      reconciled = requestContext.current();
      writePrivateProgress(save.getGameStateDb(), OWNER_KEY, reconciled.accountId);
      return { switched, restored, progress, progressEpoch: progressEpoch(reconciled) };
    },
  };
};
