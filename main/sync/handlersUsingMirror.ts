/** Answers the page's requests about data that both the save and the server have, such as crews, names and mails. */
import type { PageCallHandlers } from '../../bridge/pageApis.ts';
import type { RewardEventDisplay } from '../../rules/records/server/connection.ts';
import { type AccountRenameServices, createAccountRename } from '../company/accountRename.ts';
import { readRewardEventDisplay } from '../company/eventsWithExtraRewards.ts';
import { createRewardMailHandlers, type RewardMailServices } from '../company/rewardMails.ts';
import { type AircraftStateChangeServices, createAircraftStateChangeHandler } from '../fleet/storeAircraftStateFromPage.ts';
import type { Mirror } from '../mirror/mirror.ts';
import { type CrewAssignmentServices, createCrewAssignmentHandlers } from '../staff/crewAssignments.ts';
import { createStaffUpdateFromServer, type StaffUpdateServices } from './staffUpdateFromServer.ts';

type MirrorHandlerServices = Mirror &
  AccountRenameServices &
  AircraftStateChangeServices &
  CrewAssignmentServices &
  RewardMailServices &
  StaffUpdateServices & { readonly onRewardEvents: (display: RewardEventDisplay | null) => void };

export const createHandlersUsingMirror = (services: MirrorHandlerServices) =>
  ({
    'v1:movement-projection': services.currentMovementProjection,
    'v1:movement-projection-read': services.currentMovementProjection,
    'v1:aircraft-local-intent': createAircraftStateChangeHandler(services),
    'v1:employee-mirror-sync': createStaffUpdateFromServer(services),
    'v1:account-rename': createAccountRename(services),
    ...createCrewAssignmentHandlers(services),
    ...createRewardMailHandlers(services),
    /** Updates only the money and the reward events in the save from the server's state. */
    'v1:sync': async () => {
      const result = await services.v1Caller.get('stateSync');
      if (!result.ok) return result;
      const { economy, reward_events, server_time } = result.data;
      if (economy) services.applyEconomyMirror(economy);
      services.onRewardEvents(readRewardEventDisplay(reward_events, server_time, services.clock.now()));
      return result;
    },
  }) satisfies Partial<PageCallHandlers>;
