/** Deletes what a migration, a restore or a write left in the save folder when the program was killed in the middle of it. */
import { readdirSync, rmSync } from 'node:fs';
import path from 'node:path';

const leftoverPattern =
  /^(?:game_state\.(?:pre-migration|migrating|backup-src|backup-verify)\.|\.(?:game_state|flight_log)\.db\.restore-|(?:game_state|flight_log)\.(?:db|wldb)\..+\.tmp)/;

/** To be called only after the save itself was opened or sealed. Before that, one of these files may be the newest save. */
export const removeAbandonedFiles = (saveDir: string): void => {
  for (const name of readdirSync(saveDir).filter((file) => leftoverPattern.test(file))) {
    try {
      rmSync(path.join(saveDir, name), { force: true });
    } catch {
      // If the file can't be deleted now, it only takes up room, and can perhaps be deleted the next time.
    }
  }
};
