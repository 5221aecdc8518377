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

/** The class of aircraft that a mission needs. Turboprops count as "Single" or "Multi", by their number of engines. */
export type MissionAircraftClass = 'Single' | 'Multi' | 'Jet' | 'Airliner';

/** Best first. */
export const landingGrades = ['Excellent', 'Good', 'Firm', 'Hard', 'Severe', 'Structural', 'Crash'] as const;
export type LandingGrade = (typeof landingGrades)[number];

/** The weather at an airport, best first. */
export type FlightCategory = 'VFR' | 'MVFR' | 'IFR' | 'LIFR';

/** An offer that was generated for an airport, as the save stores it. */
export type MissionCandidate = {
  readonly id: string;
  readonly departure: string;
  readonly arrival: string;
  readonly missionType: MissionType;
  readonly aircraftCategory: MissionAircraftClass;
  /** How full the aircraft is, as a share of its capacity from 0.3 to 1. */
  readonly loadFactor: number;
  readonly variation: number;
  /** How many minutes after `createdAt` the offer appears on the mission board. */
  readonly appearOffsetMin?: number;
  /** How many minutes longer than usual for its type the offer stays on the mission board. Negative for a shorter time. */
  readonly durationOffsetMin?: number;
  /** What the offer's cargo is, in the language that the player used when the offer was made. */
  readonly cargoLabel?: string;
  readonly createdAt?: string;
  readonly isHubReturn?: boolean;
  readonly isRoundTrip?: boolean;
  readonly loadFactorReturn?: number;
};

/** What a stored list of offers depends on. Once this has changed, the list isn't shown any more. */
export type MissionGenerationContext = {
  readonly dispatcherKey: string;
  readonly assignedAircraftId: number | null;
};

/** An offer on the mission board. Offers of check rides and competitive contracts leave out most of the fields. */
export type MissionOffer = Pick<MissionCandidate, 'id' | 'departure' | 'arrival' | 'missionType'> &
  Partial<Omit<MissionCandidate, 'aircraftCategory'>> & {
    readonly title: string;
    readonly description: string;
    /** 0 for an offer whose reward is computed from the other fields. */
    readonly reward: number;
    readonly aircraftCategory: MissionAircraftClass | AircraftCategory;
    readonly resolvedCategory?: MissionAircraftClass;
    /** The category of the aircraft type that was chosen to compute the reward. */
    readonly rewardCategory?: MissionAircraftClass | AircraftCategory;
    readonly cruiseSpeedKts?: number | null;
    readonly assignedAircraft?: Readonly<{ id: number; aircraft_id: string }> | null;
    readonly maxPax?: number | null;
    readonly cargoCapKg?: number | null;
    /** Litres per hour. */
    readonly fuelBurnLph?: number;
    readonly premiumRewardMultiplier?: number;
    /** The reward that the player sees before accepting the mission. */
    readonly listedReward?: number;
    readonly isCheckRide?: boolean;
    readonly checkRideRatingIndex?: number;
    readonly isCompetitive?: boolean;
    readonly isUnderground?: boolean;
    readonly undergroundEmailId?: number | null;
    /** The offer as the server has signed it. Each request about the mission contains this token. */
    readonly token?: string;
  };

/** The fields that an offer gets when the server signs it. */
export type SignedOfferFields = {
  readonly offerId: string;
  readonly token: string;
  readonly expiresAt?: string;
  /** A `version` from `CASH_REWARD_POLICIES`, or one from a newer version of the game. Absent means "legacy". */
  readonly cashPolicyVersion?: string;
  /**
   * The dispatcher who served the departure airport when the server signed the offer, or null when there was none. Absent in
   * offers from before the server recorded dispatchers.
   */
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
  Partial<SignedOfferFields> &
  Partial<CompetitiveContractFields> &
  /** The effects of the coupons that were spent on the mission. */
  Partial<CouponEffects> & {
    readonly expectedNetProfit?: number | null;
    /**
     * This and the next two are the ids of the aircraft, its captain and its copilot in the save. A check ride doesn't use them,
     * because neither aircraft nor crew belong to the company.
     */
    readonly selectedAircraftId?: number;
    readonly captainHiredId?: number | null;
    readonly copilotHiredId?: number | null;
    /** This and `leaseAcceptance` are set by the main process alone. */
    readonly crewSnapshot?: CrewSnapshot;
    readonly leaseAcceptance?: LeasedAircraftMissionAcceptance;
    /** Absent on the first leg. */
    readonly leg?: 2;
    readonly landingGradeLeg1?: LandingGrade | 'Normal';
    readonly expectedWeather?: Readonly<{ departure: FlightCategory | null; arrival: FlightCategory | null }> | null;
  };

/** Who flies the mission. This can't change any more once the mission has departed. */
export type CrewSnapshot = {
  readonly version: 1;
  readonly state: 'CONFIRMED' | 'SYNC_REQUIRED';
  /** True from the departure on. The crew then can't change any more. */
  readonly locked: boolean;
  readonly aircraftLocalId: number;
  readonly aircraftInstanceId: string | null;
  readonly captainHiredId: number | null;
  readonly copilotHiredId: number | null;
  readonly captainInstanceId: string | null;
  readonly copilotInstanceId: string | null;
};

/** The server's confirmation that the player has accepted a mission with a leased aircraft. */
export type LeasedAircraftMissionAcceptance = SpentCoupons & {
  readonly offer_id: string;
  readonly aircraft_instance_id: string;
  readonly request_id: string;
  readonly accepted_at: string;
};

export const contractAircraftClasses = ['TURBOPROP', 'MULTI_PISTON', 'JET', 'AIRLINER'] as const;
export type ContractAircraftClass = (typeof contractAircraftClasses)[number];

/** The fields that only a competitive contract adds to a mission. Times are ISO strings. */
export type CompetitiveContractFields = {
  readonly competitiveContractId: string;
  readonly competitiveClaimRequestId: string;
  readonly competitiveCreatedAt: string;
  readonly competitiveClaimedAt: string;
  readonly competitiveClaimedAircraftInstanceId: string;
  readonly competitiveDepartureDeadlineAt: string;
  readonly competitiveClaimVisibleUntil: string;
  /** Null until the server has started the contract. */
  readonly competitiveStartedAt: string | null;
  readonly competitiveRequiredClass: ContractAircraftClass;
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
