/** How far the accepted mission has got. Times are milliseconds since the epoch unless a field says otherwise. */
import type { AircraftCategory } from './aircraft.ts';
import type { Position } from './columns.ts';
import type { FlightCategory, LandingGrade } from './mission.ts';

/** As stored in the save. Old records lack parts, and parts lack fields. */
export type StoredMissionProgress = {
  [Part in keyof MissionProgressParts]?: Partial<MissionProgressParts[Part]>;
} & Partial<StoredAiProgressGate> & {
    /** Type recognised at take-off; the main process alone writes it. */
    readonly fuelAircraftTypeId?: string;
    readonly report?: StoredFlightReport | null;
  };

export interface MissionProgressParts {
  readonly climbState: ClimbState;
  readonly landingBgm: LandingBgm;
  readonly landingDetection: LandingDetection;
  readonly missionGForce: MissionGForce;
  readonly rewardTiming: RewardTiming;
  /** Kept for old records; nothing is written here any more. */
  readonly weatherSnapshots: { departure: null; arrival: null };
  readonly settlementPrep: SettlementPrep;
  readonly flightValidation: FlightValidation;
}

/** Whether the cruise has been reached. */
export interface ClimbState {
  readonly belowSince: number | null;
  readonly latched: boolean;
}

/** Landing music and the effects of an arrival. */
interface LandingBgm {
  readonly prevOnGround: boolean | null;
  readonly touchdownAt: number | null;
  /** The effects have been shown. */
  readonly played: boolean;
  readonly musicPlayed?: boolean;
}

export interface LandingDetection {
  readonly prevOnGround: boolean | null;
  readonly flightStartAt: number | null;
  /** Without its sign; 0 when no touchdown was measured. */
  readonly touchdownFpm: number;
  /** The aircraft climbed at the touchdown. */
  readonly touchdownFpmPositive?: boolean;
  readonly touchdownGForce: number | null;
  readonly touchdownValid?: boolean;
  readonly touchdownAircraft?: Readonly<{ aircraft_id: string; category: AircraftCategory }>;
  /** What the simulator called the aircraft when it was last seen. A landing counts as long as that stays. */
  readonly seenAircraft?: Readonly<{ title: string; atcModel: string }>;
  readonly crashDetected?: boolean;
  /** The aircraft has crashed, but the player is a beginner: he may begin the flight anew. */
  readonly crashForgiven?: boolean;
  /** With a fraction, to compare with `confirmedAt` of the settlement. */
  readonly crashDetectedAt?: number;
  /** Crash signals before this time don't count; the main process alone writes it. */
  readonly crashArmedAt?: number;
}

/** Highest values of the flight, each with the mission's elapsed seconds at that moment. */
export interface MissionGForce {
  readonly maxObserved: number;
  readonly maxFpmObserved: number;
  readonly elapsedStarted: boolean;
  readonly elapsedSeconds: number;
  readonly maxObservedElapsedSeconds: number | null;
  readonly maxFpmElapsedSeconds: number | null;
  readonly landingFpmElapsedSeconds: number | null;
}

export interface RewardTiming {
  /** Start of the taxi at the departure. */
  readonly depGreenAt: number | null;
  readonly completeBtnActivatedAt: number | null;
  /** When the simulator was last seen, flying or paused. */
  readonly lastConnAt: number | null;
  readonly xpTiming?: XpTiming;
}

/** Flight time that counts for experience. */
export interface XpTiming {
  readonly started: boolean;
  readonly elapsedSec: number;
  /** Once set, nothing counts any more. */
  readonly settledSec: number | null;
}

/** The flight as it was when the player reported it: by the time of the answer the aircraft may have flown on. */
export interface FlightReport {
  readonly at: number;
  readonly grade: LandingGrade;
  readonly landing: LandingDetection;
  readonly timing: RewardTiming;
}

type StoredFlightReport = Omit<FlightReport, 'landing' | 'timing'> & {
  readonly landing: Partial<LandingDetection>;
  readonly timing: Partial<RewardTiming>;
};

export interface SettlementPrep {
  readonly requested: boolean;
  readonly ready: boolean;
  readonly settlement: ServerSettlement | null;
  /** The server refuses for good. */
  readonly blockedCode: string | null;
  /** It had priced the flight before. */
  readonly isPayRefused?: boolean;
  /** The server has paid, and the player may not know yet; the main process alone writes it. */
  readonly isPaid?: boolean;
  /** With a fraction. */
  readonly confirmedAt?: number;
}

/** How long hired crews may go on while the player flies. */
export interface AiProgressGate {
  readonly preflightGraceRemainingSec: number;
  readonly preflightGraceExpiresAt: number | null;
  readonly postArrivalGraceRemainingSec: number;
  readonly postArrivalGraceGranted: boolean;
  readonly postArrivalGraceStartedAt: number | null;
  readonly blockedByInvalidResume: boolean;
  /** Never stored. */
  readonly lastAiTickPos: Position | null;
}

/** The gate lies flat among the other parts. */
type StoredAiProgressGate = Omit<AiProgressGate, 'blockedByInvalidResume' | 'lastAiTickPos'> & {
  readonly aiProgressBlockedByInvalidResume: boolean;
};

/** What shows that a flight was continuous and possible. */
export type FlightValidation = {
  readonly totalFlownNm: number;
  /** Where the validation of this leg began. */
  readonly takeoffPosition: Position | null;
  /** The last sample that was accepted, with its time, speed and rate. */
  readonly lastNormalPosition: Position | null;
  readonly lastValidatedAt: number | null;
  readonly disconnectedAt: number | null;
  readonly lastGroundSpeedKts: number;
  readonly lastSimRate: number;
  readonly checkpointAt: number | null;
  /** Absent in old records, which is not the same as null. */
  readonly restartWindowAnchorAt?: number | null;
  readonly firstTakeoffAt?: number;
  /** Once stored, it stays. */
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
  /** The reward was doubled. */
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
  /** Whose skill raised the experience. */
  readonly xp_skill_source?: Readonly<{ employee_type_id: string; bonus_pct: number; name?: string; name_kr?: string }> | null;
  readonly player_xp_bonus?: number;
  readonly discovery_xp?: number;
  readonly discovery_airport_icao?: string | null;
  readonly special_granted?: number;
  readonly smuggling_busted?: boolean;
  /** Item ids. */
  readonly drops?: readonly string[];
  readonly txn_id?: string;
  readonly landing_grade?: LandingGrade | null;
  readonly dep_weather?: FlightCategory | null;
  /** Only when a shutdown of the game server ended the flight early. */
  readonly maintenance?: Readonly<{ progress_ratio?: number }>;
};
