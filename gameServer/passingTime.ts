/** What happens by itself while time passes. Each runs before every request, those of the world once a second too. */
import { forgetOldSessions } from './autonomous/sessions.ts';
import { keepKnownBoard } from './contracts/board.ts';
import type { Turn, WorldTurn } from './endpoint.ts';
import { endLeases } from './fleet/leases.ts';
import { watchWorkshop } from './fleet/maintenance.ts';
import { letRivalsClaim } from './players/rivals.ts';
import { endMaintenance } from './shutdownNotice.ts';
import { replaceLastClerk } from './staff/postings.ts';
import { catchUpRatings } from './staff/staffMembers.ts';

/** To the company of the player who asks. */
export const passTime: readonly ((turn: Turn) => void)[] = [
  forgetOldSessions,
  endLeases,
  watchWorkshop,
  replaceLastClerk,
  catchUpRatings,
];

/** To what all players share. */
export const passWorldTime: readonly ((turn: WorldTurn) => void)[] = [endMaintenance, keepKnownBoard, letRivalsClaim];
