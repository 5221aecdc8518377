/** What the player store holds and can do. */
import type { RendererWritableColumns } from '../../bridge/gameState.ts';
import type { LinkedAircraft } from '../../bridge/v1/state.ts';
import type { AiMissionRow } from '../../rules/records/autonomous.ts';
import type { MissionCandidate, MissionGenerationContext } from '../../rules/records/mission.ts';
import type { CheckRideStatus, PityCounts } from '../../rules/records/player.ts';
import type { ServerCareer, ServerEconomy } from '../../rules/records/server/company.ts';
import type { SavedPlayer } from './savedPlayer.ts';

/** The offers of one airport. */
export interface AirportMissionCache {
  /** An ISO time. */
  readonly generatedAt: string;
  readonly missions: readonly MissionCandidate[];
  readonly generationContext?: MissionGenerationContext | null;
}

export interface PlayerState extends SavedPlayer {
  readonly airportMissionCache: Readonly<Record<string, AirportMissionCache>>;
  /** When the hired crews last looked for missions, in milliseconds since the epoch. */
  readonly aiCheckAnchorAt: number | null;
  /** Of the newest economy that the server told. Null: none since the page loaded. */
  readonly economyVersion: number | null;
  readonly aiActiveMissions: readonly AiMissionRow[];
  /** Before that nobody knows what the hired crews do. */
  readonly aiActiveMissionsLoaded: boolean;
}

export interface PlayerSetters {
  setCompanyTag(tag: string | null): void;
  setCurrentAirport(icao: string): void;
  setSimbriefId(id: string): void;
  setTutorialStep(step: number): void;
  /** Takes everything that the save holds from there again, if it can be read. */
  reloadFromDb(): void;
  /** Freshly generated offers. */
  setAirportMissions(
    icao: string,
    missions: readonly MissionCandidate[],
    generatedAt?: string,
    generationContext?: MissionGenerationContext | null,
  ): void;
  /** Offers that the save still has. */
  restoreAirportMissions(
    icao: string,
    missions: readonly MissionCandidate[],
    generatedAt: string,
    generationContext: MissionGenerationContext | null,
  ): void;
  /** In a company without a server. Otherwise the hub comes with the movement projection. */
  setHubIcao(icao: string): void;
  patchAircraftRegistration(id: number, registration: string, regCountry: string, regDate: string): void;
  initAircraftLife(id: number, weeks: number): void;
  initAircraftLifeHours(id: number, hours: number): void;
  /** This and the next are for aircraft that only the save knows. */
  setHubVisited(id: number, visited: 0 | 1): void;
  setHubMoveEta(id: number, eta: string | null): void;
  setAiCheckAnchorAt(at: number): void;
  setAiActiveMissions(missions: readonly AiMissionRow[] | ((current: readonly AiMissionRow[]) => readonly AiMissionRow[])): void;
}

export interface FlownCareer {
  /** Minutes. */
  readonly flightTime: number;
  readonly distanceNm: number;
  readonly earnings: number;
  readonly landingFpm?: number | null;
  /** The server's totals, once it has settled the flight. */
  readonly serverCareer?: Partial<ServerCareer> | null;
}

/** What belongs to the server changes for the eye only: its next answer replaces it. */
export interface PlayerProgress {
  addUserXp(amount: number): void;
  markLevelUpModalShown(level: number): void;
  /** Gives what the save has to hold of it: that goes there with the end of the mission. */
  updateCareerStats(flown: FlownCareer): Partial<RendererWritableColumns>;
  /** The better the reputation, the less a gain counts, unless it is `flat`. */
  addReputation(change: number, options?: { readonly flat?: boolean }): void;
  /** The miles that were granted: one for each full hour. */
  addFlightSeconds(seconds: number): number;
  setCheckRideStatus(status: CheckRideStatus | null): void;
  addCheckRidePaidRating(ratingIndex: number): void;
}

/** What the server says; the main process has already written it to the save. */
export interface ServerMirror {
  /** An older economy never follows a newer one. */
  applyServerEconomy(economy: ServerEconomy): void;
  applyAircraftInstanceMap(linked: readonly LinkedAircraft[]): void;
  applyServerVisitedAirports(codes: readonly string[]): void;
  /** Roles that it doesn't name keep their count. */
  applyServerPity(counts: Partial<PityCounts>): void;
}

export type PlayerStore = PlayerState & PlayerSetters & PlayerProgress & ServerMirror;
