import { isDiskFullError } from '../../rules/isDiskFullError.ts';
import { type InstallServices, installSave } from './installSave.ts';
import { readSaveReadiness } from './isCompanyInSave.ts';
import { rememberLostDatabase, rememberTablesWithLostRows } from './restoreRowsLostByDamage.ts';
import { removeSqliteSidecars, SAVE_NAMES, type SaveName } from './saveFiles.ts';
import { makeForeignSaveUsable, repairOwnSaveIfUnreadable } from './saveFolder.ts';
import { deleteSaveKeptForOwner, readSaveForOwner, setDamagedSaveAside } from './savesKeptForSignedOutPlayers.ts';

/**
 * Brings back the signed-in player's save, which has been waiting since another player's save took its place. Returns false when
 * no save is waiting. Throws when the save can't be put back at the moment.
 */
export const restoreSaveOfReturningPlayer = (services: InstallServices): boolean => {
  const { save, ownership } = services;
  const owner = ownership.currentAccountScope();
  const waiting = owner === null || ownership.ownsCanonicalSave() ? null : readSaveForOwner(save, owner);
  if (owner === null || !waiting) return false;
  const install = (isDamaged: boolean): string | null =>
    installSave(services, waiting, {
      // A damaged database is accepted, too. If it were refused, the other player's database would come back in its place.
      validate: (stagePath, name) => acceptOwn(stagePath, name, isDamaged),
      afterInstall: () => {
        const found = readSaveReadiness(save.getGameStateDb);
        if (found === 'UNREADABLE') throw new Error('WAITING_SAVE_UNREADABLE');
        if (found === 'NO_GAME' && !isDamaged) throw new Error('INVALID_WAITING_SAVE');
        for (const name of SAVE_NAMES) rememberTablesWithLostRows(save.getSaveDbPath(name), waiting.lostRows[name]);
        if (isDamaged || !waiting.flightLog) rememberLostDatabase(save.saveDir, 'flight_log.db');
        ownership.saveAccountOwner();
      },
    });
  let failure = install(false);
  // If a page of the database was damaged before the save was sealed, the sealed package is intact, but the save isn't.
  const isIntact = waiting.isIntact && !failure?.startsWith('INVALID_');
  // A damaged save is better than none: the game server still knows the company, and its copy of the save has the flights.
  if (failure !== null && !isIntact) failure = install(true);
  // If the disk is full, or a later version has written the save, the save goes on waiting, and the next sign-in tries again.
  if (failure !== null && !failure.startsWith('INVALID_')) {
    console.error('[cloudSave] 복구 실패', failure);
    throw new Error(isDiskFullError(failure) ? 'ENOSPC' : 'SAVE_UNREADABLE');
  }
  if (isIntact) deleteSaveKeptForOwner(save, owner);
  else setDamagedSaveAside(save, owner, services.clock.now());
  return failure === null;
};

const acceptOwn = (dbPath: string, name: SaveName, isDamaged: boolean): boolean => {
  try {
    return repairOwnSaveIfUnreadable(dbPath, name) || (isDamaged && makeForeignSaveUsable(dbPath, name, isDamaged));
  } finally {
    removeSqliteSidecars(dbPath);
  }
};
