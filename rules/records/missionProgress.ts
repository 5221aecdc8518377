/** How far the accepted mission has got. Times are milliseconds since the epoch unless a field says otherwise. */
import type { AircraftCategory } from './aircraft.ts';
import type { Position } from './columnTypes.ts';
import type { FlightCategory, LandingGrade } from './mission.ts';

/** The progress as the save stores it. In old saves, whole parts or single fields can be missing. */
export type StoredMissionProgress = {
  [Part in keyof MissionProgressParts]?: Partial<MissionProgressParts[Part]>;
} & Partial<StoredCrewFlightPermission> & {
    /** The aircraft type that was recognised at the take-off. Only the main process writes this. */
    readonly fuelAircraftTypeId?: string;
    readonly report?: StoredFlightReport | null;
  };

export interface MissionProgressParts {
  readonly climbState: ClimbEndDetection;
  readonly landingBgm: LandingBgm;
  readonly landingDetection: LandingDetection;
  readonly missionGForce: MissionGForce;
  readonly rewardTiming: FlightTimesForReward;
  /** No longer used: both values are always null. */
  readonly weatherSnapshots: { departure: null; arrival: null };
  readonly settlementPrep: SettlementPrep;
  readonly flightValidation: FlightValidation;
}

/** Whether the climb is over and the cruise has begun. From then on, `latched` stays true. */
export interface ClimbEndDetection {
  readonly belowSince: number | null;
  readonly latched: boolean;
}

/** Whether the landing music has been played, and whether the wear of the landing has been added to the aircraft. */
interface LandingBgm {
  readonly prevOnGround: boolean | null;
  readonly touchdownAt: number | null;
  /** Whether the wear of the landing has been added to the aircraft. */
  readonly played: boolean;
  readonly musicPlayed?: boolean;
}

export interface LandingDetection {
  readonly prevOnGround: boolean | null;
  readonly flightStartAt: number | null;
  /** Never negative. 0 when no touchdown was measured. */
  readonly touchdownFpm: number;
  /** Whether the speed in `touchdownFpm` was measured upwards, not downwards. */
  readonly touchdownFpmPositive?: boolean;
  readonly touchdownGForce: number | null;
  readonly touchdownValid?: boolean;
  readonly touchdownAircraft?: Readonly<{ aircraft_id: string; category: AircraftCategory }>;
  /** What the simulator called the aircraft that flew. A landing counts only if the simulator still gives the same names. */
  readonly seenAircraft?: Readonly<{ title: string; atcModel: string }>;
  readonly crashDetected?: boolean;
  /** Whether a crash was forgiven because the player is a beginner. If so, the player can begin the flight again. */
  readonly crashForgiven?: boolean;
  /**
   * When the crash was noticed, in milliseconds with a fraction, so that it can be compared with the settlement's `confirmedAt`.
   */
  readonly crashDetectedAt?: number;
  /** Crash signals before this time don't count. Only the main process writes this field. */
  readonly crashArmedAt?: number;
}

/** The mission's highest g-force and vertical speed, each with the mission's elapsed seconds at that moment. */
export interface MissionGForce {
  readonly maxObserved: number;
  readonly maxFpmObserved: number;
  readonly elapsedStarted: boolean;
  readonly elapsedSeconds: number;
  readonly maxObservedElapsedSeconds: number | null;
  readonly maxFpmElapsedSeconds: number | null;
  readonly landingFpmElapsedSeconds: number | null;
}

export interface FlightTimesForReward {
  /** When the aircraft began to taxi at the departure airport. */
  readonly depGreenAt: number | null;
  readonly completeBtnActivatedAt: number | null;
  /** When the simulator last sent fresh telemetry, or was last paused. */
  readonly lastConnAt: number | null;
  readonly xpTiming?: FlightTimeForXp;
}

/** Flight time that counts for experience. */
export interface FlightTimeForXp {
  readonly started: boolean;
  readonly elapsedSec: number;
  /** The final number of seconds. Once it is set, no more flight time counts. */
  readonly settledSec: number | null;
}

/** The flight as it was when the player reported it to the server. The aircraft can fly on before the answer comes. */
export interface FlightReportedToServer {
  readonly at: number;
  readonly grade: LandingGrade;
  readonly landing: LandingDetection;
  readonly timing: FlightTimesForReward;
}

type StoredFlightReport = Omit<FlightReportedToServer, 'landing' | 'timing'> & {
  readonly landing: Partial<LandingDetection>;
  readonly timing: Partial<FlightTimesForReward>;
};

export interface SettlementPrep {
  readonly requested: boolean;
  readonly ready: boolean;
  readonly settlement: ServerSettlement | null;
  /** The code with which the server has refused the flight for good. */
  readonly blockedCode: string | null;
  /** Whether the server refused the pay that it had promised before. */
  readonly isPayRefused?: boolean;
  /** Whether the server has paid, even if the player doesn't know yet. Only the main process writes this. */
  readonly isPaid?: boolean;
  /** When the server promised the pay, in milliseconds with a fraction. */
  readonly confirmedAt?: number;
}

/**
 * Tells whether hired crews fly on while the player has a mission. They do while the player's aircraft moves, and during the
 * grace periods that are stored here.
 */
export interface CrewFlightPermission {
  readonly preflightGraceRemainingSec: number;
  readonly preflightGraceExpiresAt: number | null;
  readonly postArrivalGraceRemainingSec: number;
  readonly postArrivalGraceGranted: boolean;
  readonly postArrivalGraceStartedAt: number | null;
  readonly blockedByInvalidResume: boolean;
  /** Where the player's aircraft was when its movement was last checked. Never stored. */
  readonly lastAiTickPos: Position | null;
}

/**
 * The fields of `CrewFlightPermission` as the save stores them: next to the parts of the progress, not in an object of their
 * own.
 */
type StoredCrewFlightPermission = Omit<CrewFlightPermission, 'blockedByInvalidResume' | 'lastAiTickPos'> & {
  readonly aiProgressBlockedByInvalidResume: boolean;
};

/** The record of a flight. It shows whether the aircraft has really flown the whole way. */
export type FlightValidation = {
  readonly totalFlownNm: number;
  /** Where the validation of this leg began. After a jump that was forgiven, it begins again. */
  readonly takeoffPosition: Position | null;
  /**
   * The position in the last accepted sample. The sample's time, speed and rate are in `lastValidatedAt`, `lastGroundSpeedKts`
   * and `lastSimRate`.
   */
  readonly lastNormalPosition: Position | null;
  /**
   * How near the aircraft can have come to its destination, also while the game didn't see it. Can be below 0. Absent before the
   * first sample after the take-off.
   */
  readonly nearestNm?: number;
  readonly lastValidatedAt: number | null;
  readonly disconnectedAt: number | null;
  readonly lastGroundSpeedKts: number;
  readonly lastSimRate: number;
  readonly checkpointAt: number | null;
  /**
   * The flight can be resumed until `MAX_FLIGHT_RECONNECT_MS` after this time. Absent in old saves, where it is computed from
   * `lastValidatedAt`. Null before the take-off.
   */
  readonly restartWindowAnchorAt?: number | null;
  readonly firstTakeoffAt?: number;
  /** Whether the flight has failed. Once stored, only another take-off from the departure airport clears this. */
  readonly invalidated?: boolean;
};

/** What the server pays for a flight. Money in whole dollars. */
export type ServerSettlement = {
  readonly time_policy?: string;
  readonly flight_time_sec?: number;
  readonly credited_sec?: number;
  readonly base_reward: number;
  readonly region_bonus: number;
  readonly continent_bonus: number;
  readonly weather_bonus: number;
  readonly airport_bonus?: number;
  readonly airport_bonus_after_premium?: number;
  readonly reward_after_premium?: number;
  /** Whether the reward was doubled. */
  readonly is_critical: boolean;
  readonly fuel_cost: number;
  readonly landing_fee: number;
  readonly lighting_fee: number;
  readonly net_earned: number;
  readonly reputation_delta: number;
  readonly xp_gained: number;
  readonly xp_base?: number;
  readonly xp_booster_bonus?: number;
  readonly xp_skill_bonus?: number;
  /** The employee whose skill raised the experience. */
  readonly xp_skill_source?: Readonly<{ employee_type_id: string; bonus_pct: number; name?: string; name_kr?: string }> | null;
  readonly player_xp_bonus?: number;
  readonly discovery_xp?: number;
  readonly discovery_airport_icao?: string | null;
  readonly special_granted?: number;
  readonly smuggling_busted?: boolean;
  /** The ids of the items that were found on the flight. */
  readonly drops?: readonly string[];
  readonly txn_id?: string;
  readonly landing_grade?: LandingGrade | null;
  readonly dep_weather?: FlightCategory | null;
  /** Only present when a shutdown of the game server ended the flight early. */
  readonly maintenance?: Readonly<{ progress_ratio?: number }>;
};
