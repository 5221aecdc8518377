import type { Database } from 'better-sqlite3';

/** "NO_GAME": no company has been founded in the save yet. */
export type SaveReadiness = 'READY' | 'NO_GAME' | 'UNREADABLE';

export const readSaveReadiness = (getGameStateDb: () => Database): SaveReadiness => {
  try {
    return getGameStateDb().prepare('SELECT 1 FROM user_status WHERE id = 1').get() ? 'READY' : 'NO_GAME';
  } catch (error) {
    console.error('[v1] 세이브를 읽을 수 없어 이관을 보류한다', error);
    return 'UNREADABLE';
  }
};
