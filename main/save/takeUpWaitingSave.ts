import { type InstallServices, installSave } from './installSave.ts';
import { noteLostDatabase, noteLostRows } from './lostRows.ts';
import { removeSqliteSidecars, SAVE_NAMES, type SaveName } from './saveFiles.ts';
import { acceptForeignSave, acceptOwnSave } from './saveFolder.ts';
import { readSaveReadiness } from './saveReadiness.ts';
import { readWaitingSave, removeWaitingSave, setWaitingSaveAside } from './waitingSaves.ts';

/**
 * Brings back the save that this player left here before another player's save took its place. Returns false when there is none.
 * Raises an error when the save can't be put back at the moment.
 */
export const takeUpWaitingSave = (services: InstallServices): boolean => {
  const { save, ownership } = services;
  const owner = ownership.currentAccountScope();
  const waiting = owner === null || ownership.ownsCanonicalSave() ? null : readWaitingSave(save, owner);
  if (owner === null || !waiting) return false;
  const takeUp = (isDamaged: boolean): string | null =>
    installSave(services, waiting, {
      // A damaged database is accepted, too. If it were refused, the other player's would come back in its place.
      validate: (stagePath, name) => acceptOwn(stagePath, name, isDamaged),
      afterInstall: () => {
        const found = readSaveReadiness(save.getGameStateDb);
        if (found === 'UNREADABLE') throw new Error('WAITING_SAVE_UNREADABLE');
        if (found === 'NO_GAME' && !isDamaged) throw new Error('INVALID_WAITING_SAVE');
        for (const name of SAVE_NAMES) noteLostRows(save.getSaveDbPath(name), waiting.lostRows[name]);
        if (isDamaged || !waiting.flightLog) noteLostDatabase(save.saveDir, 'flight_log.db');
        ownership.saveAccountOwner();
      },
    });
  let failure = takeUp(false);
  // A page may have gone bad before the save was sealed: then its seal is intact all the same.
  const isIntact = waiting.isIntact && !failure?.startsWith('INVALID_');
  // The game server still knows the company that is lost here, and its copy has the flights.
  if (failure !== null && !isIntact) failure = takeUp(true);
  // The disk may be full, or a later version may have written the save: the next sign-in finds it again.
  if (failure !== null && !failure.startsWith('INVALID_')) {
    console.error('[cloudSave] 복구 실패', failure);
    throw new Error('SAVE_UNREADABLE');
  }
  if (isIntact) removeWaitingSave(save, owner);
  else setWaitingSaveAside(save, owner, services.clock.now());
  return failure === null;
};

const acceptOwn = (dbPath: string, name: SaveName, isDamaged: boolean): boolean => {
  try {
    return acceptOwnSave(dbPath, name) || (isDamaged && acceptForeignSave(dbPath, name, isDamaged));
  } finally {
    removeSqliteSidecars(dbPath);
  }
};
