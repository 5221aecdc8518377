/** What belongs to the flight on the screen and isn't saved. It begins anew each time the mission's screen is built. */
import type { Refusal } from '../../rules/missions/eligibility.ts';
import type { AircraftMatch, CatalogueAircraft } from '../../rules/records/aircraft.ts';
import type { AirportWithRunways } from '../../rules/records/airports.ts';
import type { LandingGrade } from '../../rules/records/mission.ts';
import { createOfMission } from '../state/ofMission.ts';
import type { TextKey } from '../texts/texts.ts';

/** In the words of a dialog. */
interface ServerNotice {
  readonly title: TextKey;
  readonly lines: readonly TextKey[];
  /** For whoever asks for help. */
  readonly code: string;
}

export interface OpenWish {
  /** The mission has crashed; it was flown, and is to be paid; it is given up. */
  readonly kind: 'crash' | 'report' | 'return';
  readonly ask: () => unknown;
}

export interface FlightScreen {
  /** The mission's airports. Null until they have been looked up. */
  readonly departure: AirportWithRunways | null;
  readonly arrival: AirportWithRunways | null;
  /** What flies in the simulator. Null: nothing is known yet. */
  readonly recognised: AircraftMatch | null;
  readonly flownType: CatalogueAircraft | null;
  /** The type of the aircraft that the player chose for the mission. */
  readonly requiredType: CatalogueAircraft | null;
  readonly isAircraftMismatch: boolean;

  /** The flight hasn't begun yet, and the aircraft is too far from the departure for a take-off there. */
  readonly isAwayFromDeparture: boolean;
  /** The aircraft has stopped at the arrival after a landing that counts. */
  readonly arrivalLandingEligible: boolean;
  /** Milliseconds since the epoch, of the first stop there. */
  readonly landedAt: number | null;
  /** "Normal" until the leg has had a touchdown. */
  readonly landingGrade: LandingGrade | 'Normal';
  readonly leg1Done: boolean;
  readonly checkRideFailed: boolean;

  /** The player has reported the flight, and the answer isn't there yet. */
  readonly isCompleting: boolean;
  /** The same for a mission that he gives up. */
  readonly isAbandoning: boolean;

  /** Why the server doesn't let the mission begin. */
  readonly departureError: Refusal<TextKey> | null;
  /** It can't have been flown like this: nothing counts any more. */
  readonly hasFailed: boolean;
  readonly cheatWarning: 'slew' | 'teleport' | null;
  /** Since when the simulator hasn't been seen. */
  readonly disconnectSinceMs: number | null;
  /** What the server has made of the player's last wish. */
  readonly notice: ServerNotice | null;
  /** The wish that it hasn't answered yet. */
  readonly openWish: OpenWish | null;
  /** It has refused for good to hear how the mission ended: the player may give it up. */
  readonly isReportRefused: boolean;
}

const nothingYet: FlightScreen = {
  departure: null,
  arrival: null,
  recognised: null,
  flownType: null,
  requiredType: null,
  isAircraftMismatch: false,
  isAwayFromDeparture: false,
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

export const useFlightScreen = createOfMission<FlightScreen>(() => nothingYet);

export const resetFlightScreen = (): void => useFlightScreen.setState(nothingYet);
