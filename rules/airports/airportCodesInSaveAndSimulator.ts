/** Some airports have a different code in the simulator than in the database and the save. Translates between the two codes. */

/** Maps the stored code to the simulator's. */
export const MSFS_CODES: ReadonlyMap<string, string> = new Map([
  ['UA66', 'UZTC'],
  ['UTFN', 'UZFN'],
  ['UTNU', 'UZNU'],
  ['UTSA', 'UZSA'],
  ['UTSB', 'UZSB'],
  ['UTSK', 'UZSK'],
  ['UTSS', 'UZSS'],
]);
export const STORED_CODES: ReadonlyMap<string, string> = new Map(Array.from(MSFS_CODES, ([stored, msfs]) => [msfs, stored]));

/** An airport code as the simulator shows it. All texts for players must contain this form. */
export type SimulatorAirportCode = string & { readonly knownTo: 'simulator' };

/** Returns the code to use on screens, in texts, for the simulator and for outside services. */
export const msfsAirportCode = (code: string | null | undefined): SimulatorAirportCode =>
  (code ? (MSFS_CODES.get(code) ?? code) : '') as SimulatorAirportCode;

/**
 * The values for airport placeholders in texts, such as "{icao}". The type makes the compiler refuse codes that `msfsAirportCode`
 * hasn't converted.
 */
export type AirportCodesForTextPlaceholders = Readonly<
  Partial<Record<'icao' | 'dep' | 'arr' | 'at' | 'hub', SimulatorAirportCode>>
>;

/** Returns the code that the database and the save use. Since `code` can be that code or the simulator's, queries accept both. */
export const storedAirportCode = (code: string): string => STORED_CODES.get(code) ?? code;

// Matches stored codes in a text, even if Korean letters follow directly. `\b` would also match the code in "UTSA-1".
const storedCodeInText = new RegExp(`(?<![A-Za-z0-9-])(?:${[...MSFS_CODES.keys()].join('|')})(?![A-Za-z0-9-])`, 'g');

export const formatAirportCodes = (text: string): string => text.replace(storedCodeInText, msfsAirportCode);
