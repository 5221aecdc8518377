/** What the mission store holds and can do. */
import type { PrepareStatus } from '../../bridge/v1/missions.ts';
import type { AiProgressTick } from '../../rules/autonomous/aiProgressGate.ts';
import type { Position } from '../../rules/records/columns.ts';
import type { CompetitiveClaim } from '../../rules/records/competitive.ts';
import type { ActiveMission, LandingGrade, MissionPhase } from '../../rules/records/mission.ts';
import type { FlightReport, FlightValidation, ServerSettlement } from '../../rules/records/missionProgress.ts';
import type { MovementProjection } from '../../rules/records/movement.ts';
import type { MissionProgress } from './missionProgress.ts';

/** Latitude and longitude. */
export type MapPoint = readonly [lat: number, lon: number];

export interface PlannedFix extends Position {
  /** Empty when the plan doesn't name it. */
  readonly ident: string;
}

/** Of the player's own flight plan. */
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
  /** This and the next two are of a flight plan that fits the mission. */
  readonly sbWaypoints: readonly MapPoint[] | null;
  readonly sbFixes: readonly PlannedFix[] | null;
  readonly sbRouteInfo: PlannedRoute | null;
  /** Where the aircraft has been since its take-off. */
  readonly flightTrail: readonly MapPoint[];
  /** The mission was under way when the program ended, and no sample has shown yet whether it may go on. */
  readonly startupRestorePending: boolean;
  readonly canComplete: boolean;
  /** Names the one acceptance that is under way. */
  readonly acceptanceInFlightId: string | null;
}

export interface AcceptanceActions {
  /** True when the lock was taken. Nothing else can be accepted until it is released under the same key. */
  beginMissionAcceptance(key: string): boolean;
  finishMissionAcceptance(key: string): void;
  /** For a claimed contract. Other missions have been stored by the main process: see `activatePersistedMission`. */
  acceptMission(mission: ActiveMission): Promise<boolean>;
  activatePersistedMission(mission: ActiveMission): boolean;
  markCompetitiveStarted(claim: CompetitiveClaim): void;
}

export interface CrewActions {
  /** True when the crew is that of the active mission. */
  adoptMissionCrewProjection(crew: NonNullable<MovementProjection['missionCrew']>, departurePhase?: 'AT_DEPARTURE'): boolean;
  reloadConfirmedMissionCrew(adoptDeparture?: boolean): boolean;
}

export interface EndActions {
  abandonMission(): void;
  /** For a check ride that the main process has ended. */
  endCheckRide(offerToken: string): boolean;
  /** The player has seen what it brought. The save was cleared when the flight was completed. */
  closeMission(): void;
  /** Drops a mission that the save no longer holds. */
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
  /** Whether the hired crews get on in this tick. It spends their grace: ask once a tick. */
  evaluateAiProgressTick(tick: AiProgressTick): boolean;
  grantPostArrivalGrace(isFinalArrival?: boolean): void;
  blockAiProgressForInvalidResume(): void;
  setPhase(phase: MissionPhase, entering?: FlightValidation): void;
  /** The aircraft stands again where it had taken off. */
  rollbackDepartureAttempt(): void;
  /** Single fields of one record. They reach the save with its next write: see `saveProgressSnapshot`. */
  changeProgress<Part extends Exclude<keyof MissionProgress, 'report'>>(
    part: Part,
    changed: Partial<MissionProgress[Part]>,
  ): void;
  /** The flight time that is paid with experience: told with each sample whether it counts. */
  countXpTime(allowed: boolean, mayStart: boolean): void;
  /** In whole seconds. */
  readXpTime(): number;
  /** What was flown until then, on the page's monotonic clock, is what the server pays. */
  freezeXpTime(at: number): void;
  /** Undefined without a mission. */
  saveProgressSnapshot(shutdown?: boolean): ReturnType<Window['gameStateAPI']['saveActiveMission']> | undefined;
  startLeg2(landingGradeLeg1?: LandingGrade | 'Normal', entering?: FlightValidation): void;
  setSbNavlog(fixes: readonly PlannedFix[] | null): void;
  setSbRouteInfo(route: PlannedRoute | null): void;
  addFlightTrailPoint(point: MapPoint): void;
}

export interface SettlementActions {
  /** The player has reported the flight. Null takes that back: he may do it again, or give the mission up. False: not saved. */
  noteReport(report: FlightReport | null): Promise<boolean>;
  markSettlementPrepRequested(): void;
  markSettlementPrepReady(settlement: ServerSettlement | null, activateCompletion?: boolean): void;
  markSettlementPrepBlocked(code: string | null): void;
  /** The last word of the server, also after it had priced the flight. True when it is about the active mission. */
  refuseSettlement(offerToken: string, code: string): boolean;
  /** True when the status is that of the active mission. */
  applySettlementPrepStatus(offerToken: string, status: PrepareStatus, activateCompletion?: boolean): boolean;
  /** Once for each mission. */
  freezeExpectedReward(forecast: { readonly netProfit: number }): void;
}

export type MissionStore = MissionState & AcceptanceActions & CrewActions & EndActions & FlightActions & SettlementActions;
