/** What the mission store holds and can do. */
import type { PrepareStatus } from '../../bridge/v1/missions.ts';
import type { CrewFlightPermissionFacts } from '../../rules/autonomous/crewFlightsDuringPlayerMission.ts';
import type { Position } from '../../rules/records/columnTypes.ts';
import type { CompetitiveClaim } from '../../rules/records/competitiveContracts.ts';
import type { ActiveMission, LandingGrade, MissionPhase } from '../../rules/records/mission.ts';
import type { FlightReportedToServer, FlightValidation, ServerSettlement } from '../../rules/records/missionProgress.ts';
import type { MovementProjection } from '../../rules/records/movement.ts';
import type { MissionProgress } from './missionProgress.ts';

/** Latitude and longitude. */
export type MapPoint = readonly [lat: number, lon: number];

export interface PlannedWaypoint extends Position {
  /** Empty when the plan has no name for this point. */
  readonly ident: string;
}

/** The route of the flight plan that the player has made. */
export interface PlannedRoute {
  readonly route: string;
  readonly routeSid: string | null;
  readonly routeStar: string | null;
  readonly routeDeparture: string;
  readonly routeArrival: string;
  readonly depRwy: string | null;
  readonly depSid: string | null;
  readonly arrRwy: string | null;
  readonly arrStar: string | null;
  readonly depLengthFt: number | null;
  readonly depSurface: string | null;
  readonly arrLengthFt: number | null;
  readonly arrSurface: string | null;
}

export interface MissionState extends MissionProgress {
  readonly activeMission: ActiveMission | null;
  readonly phase: MissionPhase;
  /**
   * The points of the flight plan's route. `sbFixes` and `sbRouteInfo` belong to the same plan. All are null while no plan is
   * loaded.
   */
  readonly sbWaypoints: readonly MapPoint[] | null;
  readonly sbFixes: readonly PlannedWaypoint[] | null;
  readonly sbRouteInfo: PlannedRoute | null;
  /** Where the aircraft has been since its take-off. */
  readonly flightTrail: readonly MapPoint[];
  /** True after a restart of the program, until a sample from the simulator shows that the restored flight can go on. */
  readonly startupRestorePending: boolean;
  readonly canComplete: boolean;
  /** The key of the mission acceptance that is under way. Null when no mission is being accepted. */
  readonly acceptanceInFlightId: string | null;
}

export interface AcceptanceActions {
  /**
   * Returns false when there is a mission already, or when one is being accepted. Otherwise returns true, and no other mission
   * can be accepted until `finishMissionAcceptance(key)` is called.
   */
  beginMissionAcceptance(key: string): boolean;
  finishMissionAcceptance(key: string): void;
  /**
   * Stores a claimed contract as the active mission. The main process stores all other missions, and `activatePersistedMission`
   * copies them into this store.
   */
  acceptMission(mission: ActiveMission): Promise<boolean>;
  activatePersistedMission(mission: ActiveMission): boolean;
  markCompetitiveStarted(claim: CompetitiveClaim): void;
}

export interface MissionCrewUpdateActions {
  /** Updates the crew of the active mission. Returns false when the new crew is outdated, or belongs to another mission. */
  adoptMissionCrewProjection(crew: NonNullable<MovementProjection['missionCrew']>, departurePhase?: 'AT_DEPARTURE'): boolean;
  reloadConfirmedMissionCrew(adoptDeparture?: boolean): boolean;
}

export interface MissionRemovalActions {
  abandonMission(): void;
  /** Removes a check ride that the main process has already ended. Returns false when `offerToken` belongs to another mission. */
  endCheckRide(offerToken: string): boolean;
  /** Removes a completed mission from the store, once the player has seen its result. The save no longer holds such a mission. */
  closeMission(): void;
  /**
   * Removes the mission from this store if the save no longer holds it. A completed mission stays until the player has seen its
   * result.
   */
  reconcilePersistedMissionPresence(): void;
}

export interface FlightActions {
  finishStartupRestoreValidation(): void;
  updateFlightValidation(validation: FlightValidation, persist: boolean): void;
  setCanComplete(canComplete: boolean): void;
  markMissionElapsedStarted(): void;
  recordMissionGForceAtElapsed(gForce: number, elapsedSeconds: number): void;
  recordMissionVerticalSpeed(fpm: number, elapsedSeconds: number): void;
  recordLandingFpmAtElapsed(elapsedSeconds: number): void;
  /**
   * Returns whether hired crews fly on in this tick. They do while the player's aircraft moves, and in a grace period before its
   * take-off and after its landing. To be called only once a tick, because each call uses up some of that period.
   */
  evaluateAiProgressTick(tick: CrewFlightPermissionFacts): boolean;
  grantPostArrivalGrace(isFinalArrival?: boolean): void;
  blockAiProgressForInvalidResume(): void;
  setPhase(phase: MissionPhase, entering?: FlightValidation): void;
  /**
   * To be called when the aircraft has landed again where it took off, or when the player begins the flight again after a crash.
   * The mission then waits for another take-off.
   */
  rollbackDepartureAttempt(): void;
  /**
   * Changes single fields of one part of the progress. The changes are saved with the next write, for example by
   * `saveProgressSnapshot`.
   */
  changeProgress<Part extends Exclude<keyof MissionProgress, 'report'>>(
    part: Part,
    changed: Partial<MissionProgress[Part]>,
  ): void;
  /** To be called whenever a sample arrives. Counts the flight time that brings experience, while `allowed` is true. */
  countXpTime(allowed: boolean, mayStart: boolean): void;
  /** Returns the flight time that brings experience, in whole seconds. */
  readXpTime(): number;
  /** Ends the count of the flight time that brings experience. `at` is a time of `performance.now()`. */
  freezeXpTime(at: number): void;
  /** Saves the mission with its progress. Returns undefined without a mission. */
  saveProgressSnapshot(shutdown?: boolean): ReturnType<Window['gameStateAPI']['saveActiveMission']> | undefined;
  startLeg2(landingGradeLeg1?: LandingGrade | 'Normal', entering?: FlightValidation): void;
  setSbNavlog(fixes: readonly PlannedWaypoint[] | null): void;
  setSbRouteInfo(route: PlannedRoute | null): void;
  addFlightTrailPoint(point: MapPoint): void;
}

export interface SettlementActions {
  /**
   * Stores the player's report of the flight. Null removes the report, so that the player can report again or give the mission
   * up. Resolves to false when the report can't be saved.
   */
  noteReport(report: FlightReportedToServer | null): Promise<boolean>;
  markSettlementPrepRequested(): void;
  markSettlementPrepReady(settlement: ServerSettlement | null, activateCompletion?: boolean): void;
  markSettlementPrepBlocked(code: string | null): void;
  /**
   * Stores that the server refuses the pay for good, even if the server had already named a price. Returns false, and changes
   * nothing, for another mission or for a flight that crashed before it had a price.
   */
  refuseSettlement(offerToken: string, code: string): boolean;
  /**
   * Stores how far the server has got with the price. Returns false, and changes nothing, for another mission or for a flight
   * that crashed before it had a price.
   */
  applySettlementPrepStatus(offerToken: string, status: PrepareStatus, activateCompletion?: boolean): boolean;
  /** Stores the reward that the player can expect. Only the first call for a mission counts. */
  freezeExpectedReward(forecast: { readonly netProfit: number }): void;
}

export type MissionStore = MissionState &
  AcceptanceActions &
  MissionCrewUpdateActions &
  MissionRemovalActions &
  FlightActions &
  SettlementActions;
