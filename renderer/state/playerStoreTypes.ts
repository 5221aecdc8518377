/** What the player store holds and can do. */
import type { RendererWritableColumns } from '../../bridge/gameState.ts';
import type { LocalAndServerAircraftId } from '../../bridge/v1/syncWithServer.ts';
import type { AiMissionRow } from '../../rules/records/autonomousMissions.ts';
import type { MissionCandidate, MissionGenerationContext } from '../../rules/records/mission.ts';
import type { CheckRideStatus, DrawsSinceTopGradeEmployee } from '../../rules/records/player.ts';
import type { ServerEconomy, ServerPlayerFlightTotals } from '../../rules/records/server/company.ts';
import type { OwnedAircraft } from './ownedAircraft.ts';
import type { SavedPlayer } from './savedPlayer.ts';

/** The mission offers of one airport. */
export interface AirportMissionCache {
  /** ISO time. */
  readonly generatedAt: string;
  readonly missions: readonly MissionCandidate[];
  readonly generationContext?: MissionGenerationContext | null;
}

export interface PlayerState extends SavedPlayer {
  readonly airportMissionCache: Readonly<Record<string, AirportMissionCache>>;
  /** When the hired crews last looked for missions, in milliseconds since the epoch. */
  readonly aiCheckAnchorAt: number | null;
  /** The version of the newest company figures that the server has sent. Null when none have come since the page loaded. */
  readonly economyVersion: number | null;
  readonly aiActiveMissions: readonly AiMissionRow[];
  /** Whether `aiActiveMissions` has been loaded. Until then the list is empty, even if hired crews are flying. */
  readonly aiActiveMissionsLoaded: boolean;
}

export interface PlayerSetters {
  setCompanyTag(tag: string | null): void;
  setCurrentAirport(icao: string): void;
  setSimbriefId(id: string): void;
  setTutorialStep(step: number): void;
  /** Reads the player and the company from the save again. Changes nothing if the save can't be read. */
  reloadFromDb(): void;
  /** Stores newly generated offers, in the store and in the save. */
  setAirportMissions(
    icao: string,
    missions: readonly MissionCandidate[],
    generatedAt?: string,
    generationContext?: MissionGenerationContext | null,
  ): void;
  /** Stores offers that come from the save, without saving them again. */
  restoreAirportMissions(
    icao: string,
    missions: readonly MissionCandidate[],
    generatedAt: string,
    generationContext: MissionGenerationContext | null,
  ): void;
  /** Adds a hub to a company that isn't on the server. For all other companies, the main process reports the hubs. */
  setHubIcao(icao: string): void;
  /** Changes the aircraft on the page, but not in the save. */
  patchAircraft(id: number, columns: Partial<OwnedAircraft>): void;
  patchAircraftRegistration(id: number, registration: string, regCountry: string, regDate: string): void;
  initAircraftLife(id: number, weeks: number): void;
  initAircraftLifeHours(id: number, hours: number): void;
  /**
   * Stores whether the aircraft has ever been at a hub. This and `setHubMoveEta` are only for aircraft that aren't on the server.
   */
  setHubVisited(id: number, visited: 0 | 1): void;
  setHubMoveEta(id: number, eta: string | null): void;
  setAiCheckAnchorAt(at: number): void;
  setAiActiveMissions(missions: readonly AiMissionRow[] | ((current: readonly AiMissionRow[]) => readonly AiMissionRow[])): void;
}

export interface CompletedCareerFlight {
  /** Minutes. */
  readonly flightTime: number;
  readonly distanceNm: number;
  readonly earnings: number;
  readonly landingFpm?: number | null;
  /** The server's career totals, if the server has settled the flight. */
  readonly serverCareer?: Partial<ServerPlayerFlightTotals> | null;
}

/**
 * Changes the player's progress on the page. Values that belong to the server aren't saved, and the server's next answer replaces
 * them.
 */
export interface PlayerCareerActions {
  addUserXp(amount: number): void;
  markLevelUpModalShown(level: number): void;
  /**
   * Adds a flight to the career. Returns the changed columns, which the caller has to save together with the end of the mission.
   */
  updateCareerStats(flown: CompletedCareerFlight): Partial<RendererWritableColumns>;
  /** Changes the reputation. The higher the reputation already is, the less a gain adds, unless `flat` is set. */
  addReputation(change: number, options?: { readonly flat?: boolean }): void;
  /** Adds flight time. Returns the miles that the player gains for this: one for each full hour. */
  addFlightSeconds(seconds: number): number;
  setCheckRideStatus(status: CheckRideStatus | null): void;
  addCheckRidePaidRating(ratingIndex: number): void;
}

/** Copies the server's answers into the store. The main process has already saved them. */
export interface PlayerUpdatesFromServer {
  /** Copies the company's figures, such as the balance, unless the store already holds newer ones. */
  applyServerEconomy(economy: ServerEconomy): void;
  applyAircraftInstanceMap(linked: readonly LocalAndServerAircraftId[]): void;
  applyServerVisitedAirports(codes: readonly string[]): void;
  /**
   * For each role, updates the number of random draws since the last candidate of the highest grade. Roles that are missing in
   * `counts` keep their number.
   */
  applyServerPity(counts: Partial<DrawsSinceTopGradeEmployee>): void;
}

export type PlayerStore = PlayerState & PlayerSetters & PlayerCareerActions & PlayerUpdatesFromServer;
