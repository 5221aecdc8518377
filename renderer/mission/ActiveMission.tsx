import type { MissionFailure } from './missionFailure.ts';

export interface ActiveMissionProps {
  /** The mission's tab is in front. Hidden, the flight goes on. */
  readonly isActive: boolean;
  /** The failure whose notice shows: its mission stays in view after the store has dropped it. */
  readonly failure: MissionFailure | null;
  /** Called before the store drops the mission. */
  readonly onMissionFailed: (failure: MissionFailure) => void;
  /** The player gave the mission up: back to the board. */
  readonly onBack: () => void;
  /** He has seen what the flight brought: the board behind, the home screen in front. */
  readonly onComplete: () => void;
}

/** The screen of the accepted mission, from the acceptance until its result has been seen. Keep it mounted behind other tabs. */
export const ActiveMission = (_: ActiveMissionProps) => null;
