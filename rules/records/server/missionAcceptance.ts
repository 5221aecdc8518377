/** How far the acceptance of a mission has got. */
export type MissionAcceptanceState =
  | { readonly state: 'NONE' }
  | { readonly state: 'PENDING'; readonly acceptanceId: string; readonly missionId: string }
  | {
      readonly state: 'ACCEPTED';
      readonly acceptanceId: string;
      readonly missionId: string;
      /** The `ActiveMission` as it has been stored. */
      readonly missionJson: string;
    }
  | {
      readonly state: 'FAILED';
      readonly acceptanceId: string;
      readonly missionId: string;
      readonly code: string;
      readonly message?: string;
    };
