/** Writes the labels of the company's aircraft, and the messages about the aircraft in the simulator. */
import type { AircraftMatch } from '../../rules/records/aircraft.ts';
import { type TextKey, t } from '../texts/texts.ts';

interface NamedAircraft {
  readonly name: string;
  readonly short_name: string | null;
  readonly registration?: string | null;
  readonly reg?: string | null;
}

export const getAircraftDisplayName = ({ short_name, name }: NamedAircraft): string => short_name || name;

interface CrewNames {
  readonly captainName?: string | null | undefined;
  readonly copilotName?: string | null | undefined;
}

/**
 * Returns a label such as "C172 (HL1234 / Capt. Kim, F/O Lee)". The event log needs this format to find the registration and the
 * names.
 */
export const formatAircraftLabel = (aircraft: NamedAircraft, { captainName, copilotName }: CrewNames = {}): string => {
  const registration = (aircraft.registration || aircraft.reg || '').trim();
  const crew = [
    [t('evlog_role_captain'), captainName?.trim()],
    [t('evlog_role_copilot'), copilotName?.trim()],
  ]
    .filter(([, name]) => name)
    .map((named) => named.join(' '))
    .join(', ');
  const details = [registration, crew].filter(Boolean).join(' / ');
  const name = getAircraftDisplayName(aircraft);
  return details ? `${name} (${details})` : name;
};

/**
 * Returns the message about the aircraft in the simulator. `result` is null until the simulator has told which aircraft is
 * loaded.
 */
export const aircraftRecognitionMessage = (result: Pick<AircraftMatch, 'notice'> | null): TextKey =>
  `aircraft_identity_${result ? (result.notice ?? 'unrecognized') : 'waiting'}`;
