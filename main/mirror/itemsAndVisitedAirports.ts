/** Updates the player's items and visited airports in the save. Every list from the server is complete. */
import type { Database } from 'better-sqlite3';
import type { ItemAcquisitionMethod } from '../../rules/records/items.ts';
import type { ServerItem } from '../../rules/records/server/company.ts';

/** To be called inside a transaction. `now` is an ISO time. */
export const applyInventoryMirror = (
  db: Database,
  items: readonly Pick<ServerItem, 'item_id' | 'quantity'>[],
  now: string,
): void => {
  const owned = items.filter(({ quantity }) => quantity > 0);
  // Items that an old save holds in several stacks are deleted, too, and then stored again as one stack.
  db.prepare(
    `DELETE FROM inventory WHERE item_id NOT IN (SELECT value FROM json_each(?))
       OR item_id IN (SELECT item_id FROM inventory GROUP BY item_id HAVING count(*) > 1)`,
  ).run(JSON.stringify(owned.map(({ item_id }) => item_id)));
  const update = db.prepare('UPDATE inventory SET quantity = ? WHERE item_id = ?');
  const insert = db.prepare('INSERT INTO inventory (item_id, quantity, acquired_at, source) VALUES (?, ?, ?, ?)');
  for (const { item_id, quantity } of owned) {
    if (update.run(quantity, item_id).changes === 0) {
      insert.run(item_id, quantity, now, 'SERVER_SYNC' satisfies ItemAcquisitionMethod);
    }
  }
};

/** To be called inside a transaction. */
export const applyVisitedMirror = (db: Database, icaos: readonly string[]): void => {
  const visited = JSON.stringify(icaos);
  db.prepare('DELETE FROM visited_airports WHERE icao NOT IN (SELECT value FROM json_each(?))').run(visited);
  db.prepare('INSERT OR IGNORE INTO visited_airports (icao) SELECT value FROM json_each(?)').run(visited);
};
