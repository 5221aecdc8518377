import { useMemo } from 'react';
import type { MissionCandidate } from '../../rules/records/mission.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { useAircraftCatalogue, useAirports } from '../state/referenceData.ts';
import { getUtcNow } from '../time/utcTime.ts';
import { makeBoardRows } from './boardRows.ts';

/** Returns the board's rows for these offers. They are computed again when the fleet or the boarded aircraft changes. */
export const useBoardRows = (drawn: readonly MissionCandidate[]): ReturnType<typeof makeBoardRows> => {
  const fleet = usePlayerStore((player) => player.aircraft);
  const assignedAircraftId = usePlayerStore((player) => player.assignedAircraftId);
  const catalogue = useAircraftCatalogue(({ types }) => types);
  const airports = useAirports();
  return useMemo(
    () => (catalogue ? makeBoardRows(drawn, airports, { catalogue, fleet, assignedAircraftId }, getUtcNow()) : []),
    [drawn, catalogue, airports, fleet, assignedAircraftId],
  );
};
