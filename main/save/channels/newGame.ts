import type { PageCallHandlers } from '../../../bridge/pageApis.ts';
import type { ClockWithServerTime } from '../../clock.ts';
import { errorText } from '../../errorText.ts';
import { type CataloguesForNewGame, startNewGame } from '../newGame.ts';
import type { SaveDatabaseAccess } from '../saveDatabaseAccess.ts';

export interface NewGameServices {
  readonly save: Pick<SaveDatabaseAccess, 'getGameStateDb' | 'getFlightLogDb'>;
  readonly reference: CataloguesForNewGame;
  readonly clock: Pick<ClockWithServerTime, 'serverNow'>;
  readonly random?: () => number;
}

export const createNewGameHandlers = ({ save, reference, clock, random = Math.random }: NewGameServices) =>
  ({
    'gamestate:new-game-sync': (params) => {
      try {
        const { hubIcao, isSmall } = Object(params) as Readonly<Record<string, unknown>>;
        if (!hubIcao) return { ok: false, error: 'hubIcao is required' };
        if (typeof hubIcao !== 'string') throw new Error('hubIcao is no text');
        startNewGame(save.getGameStateDb(), save.getFlightLogDb(), reference, {
          hubIcao: hubIcao.toUpperCase(),
          isSmall: isSmall === true,
          today: new Date(clock.serverNow()).toISOString().slice(0, 10),
          random,
        });
        return { ok: true };
      } catch (error) {
        console.error('[NewGame] Fatal:', error);
        return { ok: false, error: errorText(error) };
      }
    },
  }) satisfies Partial<PageCallHandlers>;
