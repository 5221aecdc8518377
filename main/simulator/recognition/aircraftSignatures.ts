/** The titles, types and models by which add-on aircraft are recognised. */

interface AircraftSignatureRule {
  readonly id: string;
  readonly atcType: string;
  readonly atcModel: string;
  readonly aircraftId: string;
}

/**
 * Type and model must both match exactly, including upper and lower case. The prefix "TT:" is
 * removed from the simulator's text before the comparison, so a rule that contained it would never
 * match.
 */
export const AIRCRAFT_SIGNATURE_RULES: readonly AircraftSignatureRule[] = (
  [
    ['fbw-a380', 'ATCCOM.ATC_NAME AIRBUS.0.text', 'ATCCOM.AC_MODEL A380.0.text', 'AL021'],
    ['inibuilds-a380', 'Airbus', 'A380-800', 'AL021'],
    ['tfdi-al028', 'MCDONNELDOUGLAS', 'MD11', 'AL028'],
    ['tfdi-al029', 'MCDONNELDOUGLAS', 'MD11F', 'AL029'],
    ['aerosoft-crj550', 'BOMBARDIER', 'CRJ550', 'AL024'],
    ['aerosoft-crj700', 'BOMBARDIER', 'CRJ700', 'AL025'],
    ['aerosoft-crj900', 'BOMBARDIER', 'CRJ900', 'AL026'],
    ['aerosoft-crj1000', 'BOMBARDIER', 'CRJ1000', 'AL027'],
    ['inibuilds-global-6000', 'iniBuilds', 'GLEX', 'JT007'],
  ] as const
).map(([id, atcType, atcModel, aircraftId]) => ({ id, atcType, atcModel, aircraftId }));

/**
 * Compared with the whole title, without trimming, and only if the stored titles name no aircraft
 * for it.
 */
export const EXACT_CATALOG_TITLES: ReadonlyMap<string, string> = new Map([
  ['ATR 42-600 Passenger', 'TP010'],
  ['ATR 42-600 Highline 01', 'TP010'],
  ['ATR 42-600 Highline 02', 'TP010'],
  ['ATR 42-600 Highline 03', 'TP010'],
  ['ATR 42-600 Stol', 'TP010'],
  ['ATR 72-600 Passenger', 'TP011'],
  ['ATR 72-600 Freighter', 'TP012'],
  ['777-200ER GE', 'AL030'],
  ['777-200ER PW', 'AL030'],
  ['777-200ER RR', 'AL030'],
  ['PMDG 777F PMDG House', 'AL031'],
]);

/**
 * Consulted after the exact titles. That order matters: "ATR 72-600 Freighter" is TP012 by its
 * title, whereas the model "72-600" alone gives TP011.
 */
export const ATR_AIRFRAME_IDS: ReadonlyMap<string, string> = new Map([
  ['42-600', 'TP010'],
  ['72-600', 'TP011'],
]);
