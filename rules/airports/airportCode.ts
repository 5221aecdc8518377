/** Airports that the simulator knows by another code than the database and the save. */

/** From the stored code to the simulator's. */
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

/** The one that players read: in the simulator, and so in every text of ours. */
export type ShownAirportCode = string & { readonly knownTo: 'simulator' };

/** For screens, texts, the simulator and outside services. */
export const msfsAirportCode = (code: string | null | undefined): ShownAirportCode =>
  (code ? (MSFS_CODES.get(code) ?? code) : '') as ShownAirportCode;

/** What the texts of screens and mails call airports, such as "{icao}": no stored code may be written there. */
export type AirportsInText = Readonly<Partial<Record<'icao' | 'dep' | 'arr' | 'at' | 'hub', ShownAirportCode>>>;

/** For queries, which thus take either code. */
export const storedAirportCode = (code: string): string => STORED_CODES.get(code) ?? code;

// Not \b: a hyphen belongs to the code, a Korean word may follow it directly.
const storedCodeInText = new RegExp(`(?<![A-Za-z0-9-])(?:${[...MSFS_CODES.keys()].join('|')})(?![A-Za-z0-9-])`, 'g');

export const formatAirportCodes = (text: string): string => text.replace(storedCodeInText, msfsAirportCode);
