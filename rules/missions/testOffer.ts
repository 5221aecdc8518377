/** An offer of the mission board, for tests. */
import type { MissionCandidate } from '../records/mission.ts';

export const exampleOfferCreatedAt = '2026-11-01T10:00:00.000Z';

/**
 * The arrival doubles as the id, so two offers to one airport need different ids through `change`,
 * which overrides every default.
 */
export const exampleOffer = (arrival: string, change: Partial<MissionCandidate> = {}): MissionCandidate => ({
  id: arrival,
  departure: 'HERE',
  arrival,
  missionType: 'PAX',
  aircraftCategory: 'Single',
  loadFactor: 1,
  variation: 1,
  createdAt: exampleOfferCreatedAt,
  ...change,
});
