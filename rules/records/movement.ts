/** Where everybody and everything is, as the page gets it after each change. */
import type { OwnedAircraftRow } from './aircraft.ts';
import type { AiMissionRow } from './autonomous.ts';
import type { CrewSnapshot } from './mission.ts';
import type { HiredEmployeeRow } from './staff.ts';

export type MovementProjection = {
  /** One for each run of the program. Within it the projection with the higher `sequence` is the newer one. */
  readonly epoch: string;
  readonly sequence: number;
  readonly assignedAircraftId: number | null;
  readonly currentAirportIcao: string | null;
  /** Absent without a game. */
  readonly company?: {
    readonly officeLevel: number;
    readonly trainingManual: number;
    readonly hubTransferUsed: number;
    readonly pilotRatingIndex: number;
    readonly hubIcaos: readonly string[];
  };
  readonly aircraft: readonly OwnedAircraftRow[];
  readonly employees: readonly (HiredEmployeeRow & { readonly name_jp: string })[];
  /** Active ones. */
  readonly aiMissions: readonly AiMissionRow[];
  /** Of the player's mission, when hired pilots fly along. */
  readonly missionCrew?: {
    readonly offerToken: string;
    readonly crewSnapshot: CrewSnapshot;
    readonly copilotHiredId: number | null;
  };
};
