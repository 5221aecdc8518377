/** Lists what happens by itself as time passes. All of it runs before each request, and `passWorldTime` once a second, too. */
import { forgetOldSessions } from './autonomous/sessions.ts';
import { keepKnownBoard } from './contracts/board.ts';
import type { Turn, WorldTurn } from './endpoint.ts';
import { endLeases } from './fleet/leases.ts';
import { watchWorkshop } from './fleet/maintenance.ts';
import { letRivalsClaim } from './players/rivals.ts';
import { endMaintenance } from './shutdownNotice.ts';
import { replaceLastClerk } from './staff/postings.ts';
import { catchUpRatings } from './staff/staffMembers.ts';

/** What happens to the company of the player who sends the request. */
export const passTime: readonly ((turn: Turn) => void)[] = [
  forgetOldSessions,
  endLeases,
  watchWorkshop,
  replaceLastClerk,
  catchUpRatings,
];

/** What happens to the data that all players share. */
export const passWorldTime: readonly ((turn: WorldTurn) => void)[] = [endMaintenance, keepKnownBoard, letRivalsClaim];
