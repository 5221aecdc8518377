/** Mends the one kind of damage in `game_state.db` that is known. */

/** No connection may hold the file. True when it was replaced by a repaired one. Not built yet: nothing is repaired. */
export const repairKnownGameStateDbIfNeeded = (_dbPath: string): boolean => false;
