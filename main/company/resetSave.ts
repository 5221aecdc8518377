/** Puts empty saves in the place of the player's: before a new company, and for another account. */
import { existsSync, mkdirSync, readFileSync } from 'node:fs';
import type { Handlers } from '../../bridge/objects.ts';
import type { Ground } from '../ground/ground.ts';
import { emptyTables, gameTables } from '../save/emptyTables.ts';
import { forgetLostRows } from '../save/lostRows.ts';
import type { SaveOwnership } from '../save/ownership.ts';
import { keepSaveOfAnotherOwner } from '../save/replacedSave.ts';
import { openSaveFileReadWrite, removePackages, requireNoSidecars, SAVE_NAMES, type SaveName } from '../save/saveFiles.ts';
import type { SaveStore } from '../save/saveStore.ts';
import { changeOf, V1_MUTATIONS } from '../serverLink/changes.ts';
import { writeFileAtomicSync } from '../writeFileAtomic.ts';

export interface JournalledRequest {
  readonly requestId: string;
  readonly endpoint: string;
  /** The scope of the account that sent it. */
  readonly accountId: string | null;
}

interface SaveResetServices extends Pick<Ground, 'requestContext' | 'clock'> {
  readonly save: SaveStore;
  readonly getMasterDbPath: (name: string) => string;
  readonly ownership: SaveOwnership;
  /** Operations that are sent until the server has answered them. Gives those it dropped. */
  readonly pendingQueue: { discardForAccount(accountId: string): readonly { readonly requestId?: string }[] };
  readonly pushPendingSettlementCount: () => void;
  readonly requestJournal: {
    pending(): readonly JournalledRequest[];
    complete(requestId: string): void;
    endSteps(accountId: string, isOver: () => boolean): void;
  };
  /** A reply that didn't get into the old save no longer holds anything up. */
  readonly clearProjectionFailure: () => void;
}

interface SaveReset {
  resetCanonicalSave(): { ok: true };
  readonly handlers: Pick<Handlers, 'save:reset-local'>;
}

/**
 * A new game names the hub, aircraft and employee of the save that goes: it could never be repeated. And nobody wants the
 * loan in it that he asked for in the old one.
 */
const isOfOldGame = (endpoint: string): boolean =>
  endpoint.startsWith('/v1/migration/') || endpoint === V1_MUTATIONS.newGame || changeOf(endpoint)?.asksAgain === 'late';

export const createSaveReset = (services: SaveResetServices): SaveReset => {
  const { save, getMasterDbPath, ownership, requestContext, clock, pendingQueue, requestJournal } = services;

  const putEmptySave = (name: SaveName): void => {
    const template = getMasterDbPath(name);
    if (!existsSync(template)) return;
    const empty = readFileSync(template);
    requireNoSidecars(save.getSaveDbPath(name));
    writeFileAtomicSync(save.getSaveDbPath(name), empty);
  };

  const resetCanonicalSave = (): { ok: true } => {
    save.refuseWhenSealed();
    // First, so that no reply still on its way is written into the new save.
    requestContext.invalidate();
    keepSaveOfAnotherOwner(save, ownership, clock.now());
    mkdirSync(save.saveDir, { recursive: true });
    const putOwnerBack = ownership.disownReplacedSave();
    try {
      putEmptySave('game_state.db');
    } catch (error) {
      // The game of before is still in its place.
      putOwnerBack();
      throw error;
    }
    putEmptySave('flight_log.db');
    for (const name of SAVE_NAMES) {
      removePackages(save.getSaveDbPath(name));
      forgetLostRows(save.getSaveDbPath(name));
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
        // The new game asks for the same things, and must not get the answers of the old one.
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

/** The shipped saves are empty as a rule. */
const clearTables = (dbPath: string): void => {
  try {
    const db = openSaveFileReadWrite(dbPath);
    try {
      db.transaction(emptyTables)(db, [...gameTables, 'game_progress']);
    } finally {
      db.close();
    }
  } catch (error) {
    console.error('[resetCanonicalSave] clear data failed', error);
  }
};
