/** How screens call an aircraft: one of the company, and one in the simulator that wasn't recognised. */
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

/** "C172 (HL1234 / Capt. Kim, F/O Lee)": the log's panel finds the mark and the names by this form. */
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

/** Null: the simulator hasn't told yet what it is. */
export const aircraftRecognitionMessage = (result: Pick<AircraftMatch, 'notice'> | null): TextKey =>
  `aircraft_identity_${result ? (result.notice ?? 'unrecognized') : 'waiting'}`;
