/**
 * Holds what the page knows about the current flight, but doesn't save. All of it is reset for each new mission or leg, and by
 * `startFlightSession`.
 */
import { distanceNm } from '../../rules/flight/greatCircle.ts';
import type { TextKeyWithValues } from '../../rules/missions/aircraftAndCrewEligibility.ts';
import type { AircraftMatch, CatalogueAircraft } from '../../rules/records/aircraft.ts';
import type { AirportWithRunways } from '../../rules/records/airports.ts';
import type { LandingGrade } from '../../rules/records/mission.ts';
import { createOfMission } from '../state/ofMission.ts';
import type { TextKey } from '../texts/texts.ts';

/** A dialog that tells the player what the server has answered, or that it hasn't answered yet. */
interface ServerNotice {
  readonly title: TextKey;
  readonly lines: readonly TextKey[];
  /** An error code that the player can quote when asking for help. */
  readonly code: string;
}

export interface UnansweredWish {
  /**
   * What the server is asked to accept: that the mission has crashed (`crash`), that it was flown and is to be paid (`report`),
   * or that the player gives it up (`return`).
   */
  readonly kind: 'crash' | 'report' | 'return';
  readonly ask: () => unknown;
}

/** Why the flight no longer counts. `unseen` means that the game was closed, or without the simulator for too long. */
export type CheatWarning = 'slew' | 'teleport' | 'unseen';

export interface UnsavedFlightState {
  /** The mission's airports. Null until they have been looked up. */
  readonly departure: AirportWithRunways | null;
  readonly arrival: AirportWithRunways | null;
  /** The aircraft that the simulator shows. Null until it has been looked up. */
  readonly recognised: AircraftMatch | null;
  readonly flownType: CatalogueAircraft | null;
  /** The type of the aircraft that the player chose for the mission. */
  readonly requiredType: CatalogueAircraft | null;
  readonly isAircraftMismatch: boolean;

  /** True when the aircraft has stopped at the destination after a landing that counts. */
  readonly arrivalLandingEligible: boolean;
  /** When the aircraft first stopped at the destination, in milliseconds since the epoch. */
  readonly landedAt: number | null;
  /** The grade of the landing on this leg. "Normal" before the touchdown. */
  readonly landingGrade: LandingGrade | 'Normal';
  /** True when a round trip's way back has begun, until the mission changes to it a moment later. */
  readonly leg1Done: boolean;
  readonly checkRideFailed: boolean;

  /** True from the player's report of the flight until the server's answer. */
  readonly isCompleting: boolean;
  /** True from when the player gives up the mission until the server's answer. */
  readonly isAbandoning: boolean;

  /** Why the mission can't begin yet, for example because the server is away. */
  readonly departureError: TextKeyWithValues<TextKey> | null;
  /** True when the aircraft's movements were impossible. The flight then no longer counts. */
  readonly hasFailed: boolean;
  readonly cheatWarning: CheatWarning | null;
  /** When the simulator was last seen, in milliseconds since the epoch. Null while the player needs no warning. */
  readonly disconnectSinceMs: number | null;
  /** The dialog that tells what became of the player's last wish. */
  readonly notice: ServerNotice | null;
  /** The wish that the server hasn't answered yet. */
  readonly openWish: UnansweredWish | null;
  /** True when the server won't accept the report of the landing or the crash. The player can then give up the mission. */
  readonly isReportRefused: boolean;
}

const nothingYet: UnsavedFlightState = {
  departure: null,
  arrival: null,
  recognised: null,
  flownType: null,
  requiredType: null,
  isAircraftMismatch: false,
  arrivalLandingEligible: false,
  landedAt: null,
  landingGrade: 'Normal',
  leg1Done: false,
  checkRideFailed: false,
  isCompleting: false,
  isAbandoning: false,
  departureError: null,
  hasFailed: false,
  cheatWarning: null,
  disconnectSinceMs: null,
  notice: null,
  openWish: null,
  isReportRefused: false,
};

export const useUnsavedFlightState = createOfMission<UnsavedFlightState>(() => nothingYet);

export const resetUnsavedFlightState = (): void => useUnsavedFlightState.setState(nothingYet);

/** Returns whole nautical miles, or null until both airports are known. */
export const distanceBetweenAirportsNm = ({ departure, arrival }: UnsavedFlightState): number | null =>
  departure && arrival && Math.round(distanceNm(departure, arrival));
