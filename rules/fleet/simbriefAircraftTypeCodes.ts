/** Maps the aircraft of the catalogue to the type codes of the flight-planning service. */

/** Every type code that the flight-planning service accepts. */
export const SIMBRIEF_AIRCRAFT: ReadonlySet<string> = new Set(
  `
    A20N A21N A225 A306 A30B A30F A310 A318 A319 A320 A321 A332 A333 A338 A339 A342 A343 A345 A346 A359 A35K A388 A3ST AC11
    AC1T AEST AT43 AT45 AT46 AT72 AT73 AT75 AT76 B190 B350 B36T B37M B38M B39M B461 B462 B463 B48F B58T B60T B703 B712 B721
    B722 B732 B733 B734 B735 B736 B737 B738 B739 B742 B744 B748 B74F B752 B753 B75F B762 B763 B764 B76F B772 B77F B77L B77W
    B788 B789 B78X BBJ1 BBJ2 BBJ3 BCS1 BCS3 BE20 BE24 BE36 BE58 BE60 BE6G BE9L BT36 C160 C17 C172 C182 C208 C25A C25B C25C
    C30J C310 C337 C404 C408 C414 C510 C525 C550 C56X C680 C700 C750 C919 CL30 CL35 CL60 CONI CONS CRJ2 CRJ5 CRJ7 CRJ9 CRJX
    DA40 DA42 DA4N DA62 DC10 DC3 DC6 DC85 DC86 DC91 DC93 DH8A DH8B DH8C DH8D DHC2 DHC6 DHC7 E135 E13L E140 E145 E170 E175 E190
    E195 E19L E50P E55P EA50 EVAL F100 F406 F50 F70 FA50 FA7X FA8X GA8C GLEX GLF4 GLF6 H25B HDJT IL18 JS41 KODI L101 LJ25 LJ35
    LJ45 M600 MD11 MD1F MD82 MD83 MD88 MD90 MU2 P06T P180 P18E P212 P46T PA24 PA31 PA34 PA44 PAY3 PC12 PC24 R182 R722 RJ1H
    RJ70 RJ85 SF34 SF50 SH33 SH36 SR22 SR2T STAR SW4 T134 T154 TBM8 TBM9 YS11
  `
    .trim()
    .split(/\s+/),
);

/** The flight-planning service's type code for each catalogue id. The service has no code for the types that are missing here. */
export const WL_SIMBRIEF_TYPES: Readonly<Record<string, string>> = {
  SP002: 'C172',
  SP006: 'BE36',
  SP007: 'DA4N',
  MP001: 'DA62',
  MP002: 'DC3',
  MP003: 'BE58',
  MP004: 'C404',
  TP001: 'C208',
  TP002: 'TBM9',
  TP003: 'DHC6',
  TP005: 'B350',
  TP006: 'PC12',
  TP007: 'SF34',
  TP009: 'C408',
  JT001: 'SF50',
  JT002: 'HDJT',
  JT003: 'C25C',
  JT004: 'C750',
  JT005: 'C700',
  JT006: 'PC24',
  JT007: 'GLEX',
  AL001: 'A310',
  AL002: 'A320',
  AL003: 'A20N',
  AL004: 'A321',
  AL005: 'A333',
  AL006: 'A339',
  AL007: 'A35K',
  AL008: 'A359',
  AL010: 'A306',
  AL011: 'B38M',
  AL012: 'B748',
  AL015: 'B789',
  AL017: 'A332',
  AL018: 'A30F',
  AL019: 'B48F',
  AL020: 'A359',
  AL021: 'A388',
  AL022: 'B738',
  AL023: 'B738',
  ML002: 'C17',
  AL024: 'CRJ5',
  AL025: 'CRJ7',
  AL026: 'CRJ9',
  AL027: 'CRJX',
  AL028: 'MD11',
  AL029: 'MD1F',
  AL030: 'B772',
  AL031: 'B77F',
  TP010: 'AT46',
  TP011: 'AT76',
  TP012: 'AT76',
  TP013: 'KODI',
  TP014: 'KODI',
};

/**
 * The ids of an aircraft type's "airframes": sets of data that users of the flight-planning service have shared. There is one id
 * for all engines, or one for each maker of engines.
 */
type SharedAirframe = Readonly<{ default: string }> | Readonly<{ GE?: string; RR?: string }>;

/**
 * The shared airframes by catalogue id, preferred to the plain type codes. Still empty, because nobody has shared any for this
 * game.
 */
export const WL_SIMBRIEF_AIRFRAMES: Readonly<Record<string, SharedAirframe>> = {};
