/** What a migration, a restore or a write leaves in the save folder when the program is killed in the middle of it. */
import { readdirSync, rmSync } from 'node:fs';
import path from 'node:path';

const leftoverPattern =
  /^(?:game_state\.(?:pre-migration|migrating|backup-src|backup-verify)\.|\.(?:game_state|flight_log)\.db\.restore-|(?:game_state|flight_log)\.(?:db|wldb)\..+\.tmp)/;

/** Only while the save itself is open or sealed: until then one of these may be the newest. */
export const removeSwapLeftovers = (saveDir: string): void => {
  for (const name of readdirSync(saveDir).filter((file) => leftoverPattern.test(file))) {
    try {
      rmSync(path.join(saveDir, name), { force: true });
    } catch {
      // It only takes up room, and the next time it may go.
    }
  }
};
