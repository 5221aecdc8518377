/** The positions of the player, the staff and all aircraft, which the main process sends to the page after each change. */
import type { OwnedAircraftRow } from './aircraft.ts';
import type { AiMissionRow } from './autonomousMissions.ts';
import type { CrewSnapshot } from './mission.ts';
import type { HiredEmployeeRow } from './staff.ts';

export type MovementProjection = {
  /** Changes with each start of the program. Within one `epoch`, the projection with the higher `sequence` is the newer one. */
  readonly epoch: string;
  readonly sequence: number;
  readonly assignedAircraftId: number | null;
  readonly currentAirportIcao: string | null;
  /** Absent when the save holds no game. */
  readonly company?: {
    readonly officeLevel: number;
    readonly trainingManual: number;
    readonly hubTransferUsed: number;
    readonly pilotRatingIndex: number;
    readonly hubIcaos: readonly string[];
  };
  readonly aircraft: readonly OwnedAircraftRow[];
  readonly employees: readonly (HiredEmployeeRow & { readonly name_jp: string })[];
  /** Only missions that are under way. */
  readonly aiMissions: readonly AiMissionRow[];
  /** The crew of the player's mission. Absent when no hired pilots fly along. */
  readonly missionCrew?: {
    readonly offerToken: string;
    readonly crewSnapshot: CrewSnapshot;
    readonly copilotHiredId: number | null;
  };
};
