/** The player's own mission, from the generated offer to the accepted mission in the save. */
import type { AircraftCategory } from './aircraft.ts';
import type { CouponEffects, SpentCoupons } from './missionCoupons.ts';
import type { EmployeeGrade } from './staff.ts';

export const missionTypes = ['PAX', 'Cargo', 'VIP', 'MEDEVAC', 'Charter', 'Training', 'Survey', 'Ferry', 'Smuggling'] as const;
export type MissionType = (typeof missionTypes)[number];

export const missionPhases = [
  'IDLE',
  'AT_DEPARTURE',
  'IN_FLIGHT',
  'APPROACHING_ARRIVAL',
  /** Between the legs of a round trip. */
  'INTER_STOP',
  'COMPLETED',
] as const;
export type MissionPhase = (typeof missionPhases)[number];

/** Coarser than the catalogue's categories: a turboprop counts by its engines. */
export type MissionClass = 'Single' | 'Multi' | 'Jet' | 'Airliner';

/** Best first. */
export const landingGrades = ['Excellent', 'Good', 'Firm', 'Hard', 'Severe', 'Structural', 'Crash'] as const;
export type LandingGrade = (typeof landingGrades)[number];

/** Of the weather at an airport, best first. */
export type FlightCategory = 'VFR' | 'MVFR' | 'IFR' | 'LIFR';

/** A generated offer as it is cached for its airport. */
export type MissionCandidate = {
  readonly id: string;
  readonly departure: string;
  readonly arrival: string;
  readonly missionType: MissionType;
  readonly aircraftCategory: MissionClass;
  /** Share of the capacity that is carried, 0.3 to 1. */
  readonly loadFactor: number;
  readonly variation: number;
  /** Minutes after `createdAt` before it is shown. */
  readonly appearOffsetMin?: number;
  /** Minutes added to the lifetime of its type. */
  readonly durationOffsetMin?: number;
  /** In the language of its day. */
  readonly cargoLabel?: string;
  readonly createdAt?: string;
  readonly isHubReturn?: boolean;
  readonly isRoundTrip?: boolean;
  readonly loadFactorReturn?: number;
};

/** Under which rules a cached list was made: under others it is not shown again. */
export type MissionGenerationContext = {
  readonly dispatcherKey: string;
  readonly assignedAircraftId: number | null;
};

/** An offer on the board. Offers of check rides and competitive contracts leave out most of the fields. */
export type MissionOffer = Pick<MissionCandidate, 'id' | 'departure' | 'arrival' | 'missionType'> &
  Partial<Omit<MissionCandidate, 'aircraftCategory'>> & {
    readonly title: string;
    readonly description: string;
    /** 0 when the reward is computed instead. */
    readonly reward: number;
    readonly aircraftCategory: MissionClass | AircraftCategory;
    readonly resolvedCategory?: MissionClass;
    /** The reward is computed for this one. */
    readonly rewardCategory?: MissionClass | AircraftCategory;
    readonly cruiseSpeedKts?: number | null;
    readonly assignedAircraft?: Readonly<{ id: number; aircraft_id: string }> | null;
    readonly maxPax?: number | null;
    readonly cargoCapKg?: number | null;
    /** Litres per hour. */
    readonly fuelBurnLph?: number;
    readonly premiumRewardMultiplier?: number;
    /** The reward that the board showed. */
    readonly listedReward?: number;
    readonly isCheckRide?: boolean;
    readonly checkRideRatingIndex?: number;
    readonly isCompetitive?: boolean;
    readonly isUnderground?: boolean;
    readonly undergroundEmailId?: number | null;
    /** The signed offer: the mission's identity toward the server. */
    readonly token?: string;
  };

/** What signing adds to an offer. */
export type SignedFields = {
  readonly offerId: string;
  readonly token: string;
  readonly expiresAt?: string;
  /** Of `CASH_REWARD_POLICIES`, or of a later version's. Absent: "legacy". */
  readonly cashPolicyVersion?: string;
  /** Null: signed without a dispatcher. Absent: signed before dispatchers were recorded. */
  readonly dispatcherSnapshot?: DispatcherSnapshot | null;
};

export type DispatcherSnapshot = {
  readonly instance_id: string;
  readonly name: string;
  readonly name_kr: string;
  readonly name_jp?: string | null;
  readonly member: {
    readonly grade: EmployeeGrade;
    readonly level: number;
    readonly tier: number;
    /** Skill ids in the order of their slots. */
    readonly skills: readonly string[];
    readonly skill_values: Readonly<Record<string, number>>;
    readonly skill_grades?: Readonly<Record<string, EmployeeGrade>>;
  };
};

/** The accepted mission, stored whole in the save. */
export type ActiveMission = MissionOffer &
  Partial<SignedFields> &
  Partial<CompetitiveFields> &
  /** Each only when such a coupon was spent. */
  Partial<CouponEffects> & {
    readonly expectedNetProfit?: number | null;
    /** Local ids. A check ride has no aircraft and no crew of the company. */
    readonly selectedAircraftId?: number;
    readonly captainHiredId?: number | null;
    readonly copilotHiredId?: number | null;
    /** This and `leaseAcceptance` are set by the main process alone. */
    readonly crewSnapshot?: CrewSnapshot;
    readonly leaseAcceptance?: LeaseAcceptance;
    /** Absent on the first leg. */
    readonly leg?: 2;
    readonly landingGradeLeg1?: LandingGrade | 'Normal';
    readonly expectedWeather?: Readonly<{ departure: FlightCategory | null; arrival: FlightCategory | null }> | null;
  };

/** Who flies the mission, frozen when it departs. */
export type CrewSnapshot = {
  readonly version: 1;
  readonly state: 'CONFIRMED' | 'SYNC_REQUIRED';
  /** From the departure on; the crew never changes again. */
  readonly locked: boolean;
  readonly aircraftLocalId: number;
  readonly aircraftInstanceId: string | null;
  readonly captainHiredId: number | null;
  readonly copilotHiredId: number | null;
  readonly captainInstanceId: string | null;
  readonly copilotInstanceId: string | null;
};

/** The server's receipt for a mission on a leased aircraft. */
export type LeaseAcceptance = SpentCoupons & {
  readonly offer_id: string;
  readonly aircraft_instance_id: string;
  readonly request_id: string;
  readonly accepted_at: string;
};

export const competitiveClasses = ['TURBOPROP', 'MULTI_PISTON', 'JET', 'AIRLINER'] as const;
export type CompetitiveClass = (typeof competitiveClasses)[number];

/** What a claimed competitive contract brings along. Times are the server's texts. */
export type CompetitiveFields = {
  readonly competitiveContractId: string;
  readonly competitiveClaimRequestId: string;
  readonly competitiveCreatedAt: string;
  readonly competitiveClaimedAt: string;
  readonly competitiveClaimedAircraftInstanceId: string;
  readonly competitiveDepartureDeadlineAt: string;
  readonly competitiveClaimVisibleUntil: string;
  /** Null until the server has started the contract. */
  readonly competitiveStartedAt: string | null;
  readonly competitiveRequiredClass: CompetitiveClass;
  readonly competitiveRequiredPax: number | null;
  readonly competitiveRequiredCargoKg: number | null;
  readonly competitiveReferenceAircraftId: string;
  readonly competitiveDistanceNm: number;
  readonly competitiveExpectedDurationSec: number;
  readonly competitiveBaseReward: number;
  readonly competitiveBaseRewardOverride: number;
  readonly competitiveCompetitionMultiplier: number;
  readonly competitiveTemplateId: string;
  readonly competitiveGenerationVarsJson: string | null;
};
