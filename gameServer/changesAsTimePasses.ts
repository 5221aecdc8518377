/**
 * Lists what happens by itself as time passes. All of it runs before each request, and `worldChangesAsTimePasses` once a second,
 * too.
 */
import { forgetOldCrewFlights } from './autonomous/hiredCrewFlights.ts';
import { updateBoardIfEverOpened } from './contracts/board.ts';
import type { EndpointContext, ServerStateAndServices } from './endpointDefinition.ts';
import { renewOrEndLeases } from './fleet/leases.ts';
import { markDueMaintenance } from './fleet/maintenance.ts';
import { letRivalsClaimContracts } from './players/rivals.ts';
import { endShutdownAtPlannedTime } from './shutdownNotice.ts';
import { replaceMissingHrEmployee } from './staff/assignments.ts';
import { raiseLicenceRatingsToPilotLevel } from './staff/staffMembers.ts';
import { adaptSkillsToCatalogue } from './staff/training.ts';

/** What happens to the company of the player who sends the request. */
export const companyChangesAsTimePasses: readonly ((context: EndpointContext) => void)[] = [
  forgetOldCrewFlights,
  renewOrEndLeases,
  markDueMaintenance,
  replaceMissingHrEmployee,
  raiseLicenceRatingsToPilotLevel,
  adaptSkillsToCatalogue,
];

/** What happens to the data that all players share. */
export const worldChangesAsTimePasses: readonly ((context: ServerStateAndServices) => void)[] = [
  endShutdownAtPlannedTime,
  updateBoardIfEverOpened,
  letRivalsClaimContracts,
];
