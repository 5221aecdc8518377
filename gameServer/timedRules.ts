/** Lists what happens by itself as time passes. All of it runs before each request, and `timedWorldRules` once a second, too. */
import { forgetOldCrewFlights } from './autonomous/sessions.ts';
import { updateBoardOnceOpened } from './contracts/board.ts';
import type { RequestTurn, WorldTurn } from './endpoint.ts';
import { renewOrEndLeases } from './fleet/leases.ts';
import { markDueMaintenance } from './fleet/maintenance.ts';
import { letRivalsClaim } from './players/rivals.ts';
import { endDueShutdown } from './shutdownNotice.ts';
import { ensureHrEmployee } from './staff/assignments.ts';
import { raiseRatingsToLevel } from './staff/staffMembers.ts';

/** What happens to the company of the player who sends the request. */
export const timedCompanyRules: readonly ((turn: RequestTurn) => void)[] = [
  forgetOldCrewFlights,
  renewOrEndLeases,
  markDueMaintenance,
  ensureHrEmployee,
  raiseRatingsToLevel,
];

/** What happens to the data that all players share. */
export const timedWorldRules: readonly ((turn: WorldTurn) => void)[] = [endDueShutdown, updateBoardOnceOpened, letRivalsClaim];
