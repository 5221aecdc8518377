import type { MissionFailure } from './missionFailure.ts';

interface Props extends Pick<MissionFailure, 'evidence' | 'reputationDelta'> {
  readonly isCheckRide?: boolean | undefined;
  readonly onConfirm: () => void;
}

/** Says why the flight failed and what it costs. */
export const MissionFailureNotice = (_: Props) => null;
