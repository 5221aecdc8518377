/** Remembers which flight of a hired crew the player has chosen on the map of the mission. */
import { createOfMission } from '../../state/ofMission.ts';

/** `flightId` is the id of the chosen flight's mission in the database. Null when no flight is chosen. */
export const useSelectedCrewFlight = createOfMission<{ readonly flightId: number | null }>(() => ({ flightId: null }));

export const selectCrewFlight = (flightId: number): void => useSelectedCrewFlight.setState({ flightId });
export const clearAiSelection = (): void => useSelectedCrewFlight.setState({ flightId: null });
