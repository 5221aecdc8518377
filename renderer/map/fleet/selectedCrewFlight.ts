/** Which flight of a hired crew the player has chosen on the mission's map. Whoever draws those flights follows it. */
import { createOfMission } from '../../state/ofMission.ts';

/** The row's id. */
export const useSelectedCrewFlight = createOfMission<{ readonly flightId: number | null }>(() => ({ flightId: null }));

export const selectCrewFlight = (flightId: number): void => useSelectedCrewFlight.setState({ flightId });
export const clearAiSelection = (): void => useSelectedCrewFlight.setState({ flightId: null });
