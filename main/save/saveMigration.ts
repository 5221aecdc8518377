/** Brings a save of an older schema version forward. No step is registered yet, so no save is ever older. */
import type { Database } from 'better-sqlite3';
import type { SaveCipher } from './saveCipher.ts';
import type { SaveConnections } from './saveConnections.ts';
import { CURRENT_SAVE_SCHEMA_VERSION } from './saveSchemaVersion.ts';

export interface MigrationPlace {
  readonly saveDir: string;
  readonly cipher: SaveCipher;
  readonly connections: SaveConnections;
}

/**
 * Closes and forgets both save databases, brings the game state forward and gives a new connection to it,
 * which the opener then keeps. When it raises, the save is as it was.
 */
export const migrateCanonicalSave = (_place: MigrationPlace, fromVersion: number): Database => {
  throw new Error(`Not built yet: the migration ${fromVersion}→${CURRENT_SAVE_SCHEMA_VERSION}`);
};
