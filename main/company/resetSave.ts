/** Replaces the save by an empty one: before a new company is founded, and when another account signs in that has no backup. */
import { existsSync, mkdirSync, readFileSync } from 'node:fs';
import type { PageCallHandlers } from '../../bridge/pageApis.ts';
import type { AccountSaveOwnership } from '../save/accountSaveOwnership.ts';
import { deleteAllRows, perCompanyTables } from '../save/deleteAllRows.ts';
import { keepSaveOfAnotherPlayer } from '../save/keepSaveOfAnotherPlayer.ts';
import { deleteNoteOfLostRows } from '../save/restoreRowsLostByDamage.ts';
import type { SaveDatabaseAccess } from '../save/saveDatabaseAccess.ts';
import { openSaveFileReadWrite, removePackages, removeSidecarsOrThrow, SAVE_NAMES, type SaveName } from '../save/saveFiles.ts';
import { findCompanyChangingCall, V1_MUTATIONS } from '../serverLink/changes.ts';
import type { SharedServices } from '../services/sharedServices.ts';
import { writeFileAtomicSync } from '../writeFileAtomic.ts';

export interface OpenRequestBeforeReset {
  readonly requestId: string;
  readonly endpoint: string;
  /** The account that sent the request, such as "account:7". */
  readonly accountId: string | null;
}

interface SaveResetServices extends Pick<SharedServices, 'requestContext' | 'clock'> {
  readonly save: SaveDatabaseAccess;
  readonly getMasterDbPath: (name: string) => string;
  readonly ownership: AccountSaveOwnership;
  /** Holds operations until the server has answered them. `discardForAccount` drops those of the account, and returns them. */
  readonly pendingQueue: { discardForAccount(accountId: string): readonly { readonly requestId?: string }[] };
  readonly pushPendingSettlementCount: () => void;
  readonly requestJournal: {
    pending(): readonly OpenRequestBeforeReset[];
    complete(requestId: string): void;
    endSteps(accountId: string, isOver: () => boolean): void;
  };
  /**
   * Forgets that a reply couldn't be written into the old save. Otherwise this failure would block all changes in the new game.
   */
  readonly clearProjectionFailure: () => void;
}

export interface SaveReset {
  resetCanonicalSave(): { ok: true };
  readonly handlers: Pick<PageCallHandlers, 'save:reset-local'>;
}

/** Whether the request belongs to the old game, as a request for a loan does. Its answer must not reach the new game. */
const isOfOldGame = (endpoint: string): boolean =>
  endpoint.startsWith('/v1/migration/') ||
  endpoint === V1_MUTATIONS.newGame ||
  findCompanyChangingCall(endpoint)?.asksAgain === 'late';

export const createSaveReset = (services: SaveResetServices): SaveReset => {
  const { save, getMasterDbPath, ownership, requestContext, clock, pendingQueue, requestJournal } = services;

  const putEmptySave = (name: SaveName): void => {
    const template = getMasterDbPath(name);
    if (!existsSync(template)) return;
    const empty = readFileSync(template);
    removeSidecarsOrThrow(save.getSaveDbPath(name));
    writeFileAtomicSync(save.getSaveDbPath(name), empty);
  };

  const resetCanonicalSave = (): { ok: true } => {
    save.refuseWhenSealed();
    // This comes first, so that no reply still on its way is written into the new save.
    requestContext.invalidate();
    keepSaveOfAnotherPlayer(save, ownership, clock.now());
    mkdirSync(save.saveDir, { recursive: true });
    const putOwnerBack = ownership.disownReplacedSave();
    try {
      putEmptySave('game_state.db');
    } catch (error) {
      // If the new save can't be written, the old one is still there, and gets its owner back.
      putOwnerBack();
      throw error;
    }
    putEmptySave('flight_log.db');
    for (const name of SAVE_NAMES) {
      removePackages(save.getSaveDbPath(name));
      deleteNoteOfLostRows(save.getSaveDbPath(name));
    }
    clearTables(save.getSaveDbPath('game_state.db'));
    services.clearProjectionFailure();
    return { ok: true };
  };

  return {
    resetCanonicalSave,
    handlers: {
      'save:reset-local': () => {
        const scope = ownership.currentAccountScope();
        if (scope === null) return resetCanonicalSave();
        const discarded = pendingQueue.discardForAccount(scope);
        const { length } = discarded;
        if (length > 0) console.log(`[pending-queue] NEW GAME — 이전 gameplay pending ${length}건 폐기`, scope);
        services.pushPendingSettlementCount();
        const answer = resetCanonicalSave();
        // The new game may send the same requests as the old one, and must not get the old answers.
        requestJournal.endSteps(scope, () => true);
        for (const { requestId, endpoint, accountId } of requestJournal.pending()) {
          const isDiscarded = discarded.some((operation) => operation.requestId === requestId);
          if (accountId === scope && (isDiscarded || isOfOldGame(endpoint))) requestJournal.complete(requestId);
        }
        return answer;
      },
    },
  };
};

/** Deletes the game's rows from the new save, in case the template wasn't empty. */
const clearTables = (dbPath: string): void => {
  try {
    const db = openSaveFileReadWrite(dbPath);
    try {
      db.transaction(deleteAllRows)(db, [...perCompanyTables, 'game_progress']);
    } finally {
      db.close();
    }
  } catch (error) {
    console.error('[resetCanonicalSave] clear data failed', error);
  }
};
