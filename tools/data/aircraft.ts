/**
 * All aircraft types of the game, one per line, with the figures of the real aircraft. The distances of their missions are in
 * `missionDistanceRulesByAircraft.ts`.
 */
import { GENERAL_MISSION_AIRCRAFT } from '../../rules/missions/missionDistanceRulesByAircraft.ts';
import type { AircraftCategory, AircraftSize, CatalogueAircraft } from '../../rules/records/aircraft.ts';

/**
 * A row of the aircraft catalogue, with two categories added for the types that players can't buy.
 * `Omit` has to remove the catalogue's own `category` first: an intersection of both declarations
 * would keep just the values that they share, and 'Military' and 'Drone' would be lost. All other
 * fields still come from `CatalogueAircraft`, so a required field that is added there makes `row`
 * fail to compile until it gets a value.
 */
export type AircraftRow = Omit<CatalogueAircraft, 'category'> & { readonly category: AircraftCategory | 'Military' | 'Drone' };

/**
 * The columns of the tables below, from left to right. `row` takes a line apart by position, and
 * the labels here serve readers alone. The compiler notices a shifted line if a text lands in a
 * number's place, or if a number other than 1 or 2 lands in `crew`, but two neighbouring numbers
 * can change places unnoticed. A new column therefore has to be added at the same position here,
 * in `row` and in each line. Zero is a valid figure: `seats` is 0 for freighters, and
 * `litresPerHour` is 0 for electric aircraft.
 */
type Line = readonly [
  id: string,
  name: string,
  shortName: string,
  maker: string,
  engines: number,
  crew: 1 | 2,
  size: AircraftSize,
  seats: number,
  cargoKg: number,
  rangeNm: number,
  cruiseKts: number,
  ceilingFt: number,
  litresPerHour: number,
  takeoffLbs: number,
  /** The price of a new aircraft in dollars: a fifth to three fifths of what it earns in its life with an ordinary crew. */
  price: number,
  maintenance: number,
  airports: Airports,
];

/**
 * The sizes of airports that a type can use, as one text that `row` stores unchanged, without
 * splitting it. The spelling is therefore part of the data: sizes go from small to large, with a
 * comma and no space between them. The compiler rejects any other form, such as 'large,medium' or
 * 'small, medium'. A new combination, for example 'small' alone, has to be added here before a
 * table can use it.
 */
type Airports = 'small,medium' | 'small,medium,large' | 'medium,large' | 'large';

// biome-ignore format: a table is read by its columns
const singlePistons: readonly Line[] = [
  //                                                                                                                             take-off           $ per  can use
  //id      name                           short   maker            eng  crew  size     seats  cargo kg  range  kts  ceiling  l/h    lbs    price  maint.  airports
  ['SP001', 'Flight Design CTLS',          'CTLS', 'Flight Design',   1,    1, 'small',     1,       60,   770, 115,  14_000,  18, 1_320,  25_000,    500, 'small,medium,large'],
  ['SP002', 'Cessna 172 Skyhawk',          'C172', 'Cessna',          1,    1, 'small',     3,      100,   800, 122,  14_000,  32, 2_550,  45_000,    900, 'small,medium'],
  ['SP003', 'Cessna T206H Stationair',     'C206', 'Cessna',          1,    1, 'small',     5,      450,   703, 161,  26_000,  64, 3_789,  80_000,  1_200, 'small,medium,large'],
  ['SP004', 'Mooney M20V Acclaim Ultra',   'M20V', 'Mooney',          1,    1, 'small',     3,      150, 1_100, 230,  25_000,  72, 3_368, 110_000,  1_300, 'small,medium,large'],
  ['SP005', 'Cessna 170B',                 'C170', 'Cessna',          1,    1, 'small',     3,      120,   510, 104,  15_500,  30, 2_200,  40_000,    700, 'small,medium,large'],
  ['SP006', 'Beechcraft Bonanza G36',      'BE36', 'Beechcraft',      1,    1, 'small',     5,      250,   920, 174,  18_500,  60, 3_650, 125_000,  1_300, 'small,medium,large'],
  ['SP007', 'Diamond DA40 NG',             'DA40', 'Diamond',         1,    1, 'small',     3,      190,   934, 150,  16_400,  22, 2_888,  95_000,    800, 'small,medium,large'],
  ['SP011', 'Beechcraft D17S Staggerwing', 'D17S', 'Beechcraft',      1,    1, 'small',     4,      300,   580, 176,  25_000,  85, 4_250,  85_000,  1_400, 'small,medium,large'],
];

// biome-ignore format: a table is read by its columns
const multiPistons: readonly Line[] = [
  //                                                                                                                    take-off            $ per  can use
  //id      name                    short   maker         eng  crew  size      seats  cargo kg  range  kts  ceiling  l/h     lbs    price  maint.  airports
  ['MP001', 'Diamond DA62',         'DA62', 'Diamond',      2,    1, 'small',      6,      450, 1_285, 171,  20_000,  60,  5_071, 190_000,  1_600, 'small,medium,large'],
  ['MP002', 'Douglas DC-3',         'DC3',  'Douglas',      2,    2, 'medium',    28,    2_700, 1_370, 180,  23_200, 350, 25_200, 650_000,  4_800, 'small,medium,large'],
  ['MP003', 'Beechcraft Baron G58', 'BE58', 'Beechcraft',   2,    1, 'small',      5,      450, 1_480, 200,  20_688, 114,  5_500, 140_000,  1_750, 'small,medium,large'],
  ['MP004', 'Cessna 404 Titan',     'C404', 'Cessna',       2,    1, 'small',      9,    1_350, 1_840, 188,  26_000, 150,  8_400, 240_000,  2_200, 'small,medium,large'],
];

// biome-ignore format: a table is read by its columns
const turboprops: readonly Line[] = [
  //                                                                                                                                               take-off              $ per  can use
  //id      name                                    short     maker                  eng  crew  size      seats  cargo kg  range  kts  ceiling  l/h     lbs      price  maint.  airports
  ['TP001', 'Cessna 208B Grand Caravan EX',         'C208',   'Cessna',                1,    1, 'small',      9,    1_400,   912, 185,  25_000, 210,  8_807,   250_000,  3_000, 'small,medium,large'],
  ['TP003', 'De Havilland Canada DHC-6 Twin Otter', 'DHC6',   'De Havilland Canada',   2,    2, 'small',     19,    1_850,   799, 170,  25_000, 360, 12_500,   540_000,  5_000, 'small,medium,large'],
  ['TP007', 'Saab 340B',                            'SF34',   'Saab',                  2,    2, 'medium',    34,    3_750,   940, 283,  25_000, 560, 29_000, 2_200_000, 14_000, 'medium,large'],
  ['TP008', 'Embraer EMB 120 Brasilia',             'E120',   'Embraer',               2,    2, 'medium',    30,    3_200,   945, 298,  32_000, 600, 26_433, 1_900_000, 12_000, 'medium,large'],
  ['TP009', 'Cessna 408 SkyCourier',                'C408',   'Cessna',                2,    1, 'medium',    19,    2_720,   920, 210,  25_000, 400, 19_000,   850_000,  6_500, 'small,medium,large'],
  ['TP010', 'ATR 42-600',                           'ATR42',  'ATR',                   2,    2, 'medium',    48,    5_400,   800, 289,  25_000, 720, 41_005, 3_200_000, 18_000, 'small,medium,large'],
  ['TP011', 'ATR 72-600',                           'ATR72',  'ATR',                   2,    2, 'medium',    72,    7_500,   825, 275,  25_000, 800, 50_706, 4_500_000, 24_000, 'medium,large'],
  ['TP012', 'ATR 72-600F',                          'ATR72F', 'ATR',                   2,    2, 'medium',     0,    9_200,   825, 275,  25_000, 800, 50_706, 3_500_000, 23_000, 'medium,large'],
  ['TP013', 'Kodiak 100',                           'K100',   'Daher',                 1,    1, 'small',      9,    1_350, 1_132, 174,  25_000, 185,  7_255,   360_000,  2_800, 'small,medium,large'],
  ['TP014', 'Kodiak 100 Cargo',                     'K100C',  'Daher',                 1,    1, 'small',      0,    1_600, 1_132, 174,  25_000, 185,  7_255,   290_000,  2_700, 'small,medium,large'],
];

// biome-ignore format: a table is read by its columns
const executiveTurboprops: readonly Line[] = [
  //                                                                                                                      take-off            $ per  can use
  //id      name                       short   maker         eng  crew  size     seats  cargo kg  range  kts  ceiling  l/h     lbs    price  maint.  airports
  ['TP002', 'Daher TBM 940',           'TBM9', 'Daher',        1,    1, 'small',     5,      400, 1_730, 330,  31_000, 215,  7_394, 400_000,  4_200, 'small,medium,large'],
  ['TP004', 'Cessna 441 Conquest II',  'C441', 'Cessna',       2,    1, 'small',     9,    1_000, 2_200, 290,  35_000, 290,  9_850, 420_000,  4_800, 'small,medium,large'],
  ['TP005', 'Beechcraft King Air 350', 'B350', 'Beechcraft',   2,    1, 'small',    11,    1_500, 1_806, 303,  35_000, 380, 15_000, 750_000,  6_000, 'small,medium,large'],
  ['TP006', 'Pilatus PC-12',           'PC12', 'Pilatus',      1,    1, 'small',     9,    1_100, 1_803, 285,  30_000, 230, 10_450, 600_000,  4_500, 'small,medium,large'],
];

// biome-ignore format: a table is read by its columns
const jets: readonly Line[] = [
  //                                                                                                                           take-off              $ per  can use
  //id      name                         short   maker         eng  crew  size      seats  cargo kg  range  kts  ceiling    l/h     lbs      price  maint.  airports
  ['JT001', 'Vision Jet G2',             'SF50', 'Cirrus',       1,    1, 'medium',     6,      300, 1_275, 305,  31_000,   250,  6_000,   540_000,  4_500, 'small,medium,large'],
  ['JT002', 'HondaJet Elite',            'HDJT', 'Honda',        2,    1, 'medium',     6,      320, 1_437, 422,  43_000,   380, 10_701,   900_000,  6_500, 'medium,large'],
  ['JT003', 'Cessna Citation CJ4',       'CJ4',  'Cessna',       2,    1, 'medium',     9,      500, 2_165, 451,  45_000,   640, 17_110, 1_500_000,  8_000, 'medium,large'],
  ['JT004', 'Cessna Citation X',         'C750', 'Cessna',       2,    2, 'large',      9,      700, 3_229, 525,  51_000, 1_250, 36_100, 2_000_000, 12_000, 'medium,large'],
  ['JT005', 'Cessna Citation Longitude', 'C700', 'Cessna',       2,    2, 'large',     12,      725, 3_500, 483,  45_000, 1_100, 39_500, 2_800_000, 13_000, 'medium,large'],
  ['JT006', 'Pilatus PC-24',             'PC24', 'Pilatus',      2,    1, 'medium',    10,    1_130, 2_000, 440,  45_000,   620, 18_740, 1_800_000,  9_000, 'medium,large'],
  ['JT007', 'Global 6000',               'GLEX', 'Bombardier',   2,    2, 'large',     16,      900, 6_000, 488,  51_000, 1_850, 99_500, 3_600_000, 18_000, 'medium,large'],
];

// biome-ignore format: a table is read by its columns
const airliners: readonly Line[] = [
  //                                                                                                                                          take-off                 $ per  can use
  //id      name                            short     maker                eng  crew  size     seats  cargo kg  range  kts  ceiling     l/h        lbs        price   maint.  airports
  ['AL001', 'Airbus A310-300',              'A310',   'Airbus',              2,    2, 'heavy',   220,   33_300, 4_400, 459,  41_100,  5_900,   361_558,  58_000_000,  55_000, 'large'],
  ['AL002', 'Airbus A320-200',              'A320',   'Airbus',              2,    2, 'large',   180,   19_900, 3_300, 447,  39_800,  3_000,   171_961,  52_000_000,  35_000, 'medium,large'],
  ['AL003', 'Airbus A320neo',               'A320N',  'Airbus',              2,    2, 'large',   186,   20_000, 3_400, 447,  39_800,  2_550,   174_165,  54_000_000,  33_000, 'medium,large'],
  ['AL004', 'Airbus A321-200',              'A321',   'Airbus',              2,    2, 'large',   220,   25_300, 3_200, 447,  39_800,  3_500,   206_132,  62_000_000,  38_000, 'large'],
  ['AL005', 'Airbus A330-300',              'A333',   'Airbus',              2,    2, 'heavy',   300,   45_900, 6_350, 470,  41_100,  7_000,   533_519,  82_000_000,  70_000, 'large'],
  ['AL006', 'Airbus A330-900',              'A339',   'Airbus',              2,    2, 'heavy',   310,   46_000, 7_200, 470,  41_450,  6_200,   553_360,  88_000_000,  68_000, 'large'],
  ['AL007', 'Airbus A350-1000',             'A35K',   'Airbus',              2,    2, 'heavy',   369,   67_300, 8_700, 488,  41_450,  7_700,   703_274, 112_000_000,  85_000, 'large'],
  ['AL008', 'Airbus A350-900',              'A359',   'Airbus',              2,    2, 'heavy',   315,   53_300, 8_300, 488,  43_100,  7_200,   617_295,  92_000_000,  78_000, 'large'],
  ['AL009', 'Airbus Beluga XL',             'A3XL',   'Airbus',              2,    2, 'heavy',     0,   50_500, 2_200, 396,  35_000,  7_000,   500_449,  60_000_000,  75_000, 'large'],
  ['AL010', 'Airbus A300-600R',             'A306',   'Airbus',              2,    2, 'heavy',   266,   41_500, 4_050, 459,  40_000,  6_900,   378_534,  66_000_000,  62_000, 'large'],
  ['AL011', 'Boeing 737 MAX 8',             'B737',   'Boeing',              2,    2, 'large',   178,   20_900, 3_500, 453,  41_000,  2_600,   181_200,  52_000_000,  34_000, 'medium,large'],
  ['AL012', 'Boeing 747-8',                 'B748',   'Boeing',              4,    2, 'heavy',   467,   76_000, 7_730, 490,  43_100, 12_100,   987_000, 140_000_000, 120_000, 'large'],
  ['AL014', 'Boeing 777-300',               'B773',   'Boeing',              2,    2, 'heavy',   368,   64_800, 6_030, 482,  43_100,  9_400,   660_000, 105_000_000,  88_000, 'large'],
  ['AL015', 'Boeing 787-9',                 'B789',   'Boeing',              2,    2, 'heavy',   296,   52_600, 7_565, 488,  43_100,  6_500,   560_000,  90_000_000,  72_000, 'large'],
  ['AL016', 'Airbus A330-300P2F',           'A333F',  'Airbus',              2,    2, 'heavy',     0,   61_700, 3_650, 470,  41_100,  7_000,   513_677,  85_000_000,  70_000, 'large'],
  ['AL017', 'Airbus A330-200',              'A332',   'Airbus',              2,    2, 'heavy',   253,   49_400, 7_250, 470,  41_100,  6_900,   533_519,  68_000_000,  68_000, 'large'],
  ['AL018', 'Airbus A300-600RF',            'A306F',  'Airbus',              2,    2, 'heavy',     0,   54_000, 2_650, 459,  40_000,  6_900,   375_889,  72_000_000,  60_000, 'large'],
  ['AL019', 'Boeing 747-8F',                'B748F',  'Boeing',              4,    2, 'heavy',     0,  137_700, 4_265, 490,  43_100, 12_500,   987_000, 200_000_000, 120_000, 'large'],
  ['AL020', 'Airbus A350-900 High Density', 'A359HD', 'Airbus',              2,    2, 'heavy',   411,   53_300, 7_700, 488,  43_100,  7_300,   623_908, 125_000_000,  80_000, 'large'],
  ['AL021', 'Airbus A380-800',              'A388',   'Airbus',              4,    2, 'heavy',   555,   84_000, 8_000, 488,  43_000, 14_300, 1_267_658, 160_000_000, 150_000, 'large'],
  ['AL022', 'Boeing 737-800',               'B738',   'Boeing',              2,    2, 'large',   189,   20_500, 2_935, 450,  41_000,  3_050,   174_200,  55_000_000,  35_000, 'large'],
  ['AL023', 'Boeing 737-800BCF',            'B738F',  'Boeing',              2,    2, 'large',     0,   23_900, 2_025, 450,  41_000,  3_050,   174_200,  34_000_000,  34_000, 'large'],
  ['AL024', 'Bombardier CRJ550',            'CRJ5',   'Bombardier',          2,    2, 'large',    50,    6_500, 1_000, 447,  41_000,  1_800,    65_000,  10_000_000,  16_000, 'medium,large'],
  ['AL025', 'Bombardier CRJ700',            'CRJ7',   'Bombardier',          2,    2, 'large',    70,    8_500, 1_378, 447,  41_000,  1_900,    75_000,  15_000_000,  18_000, 'medium,large'],
  ['AL026', 'Bombardier CRJ900',            'CRJ9',   'Bombardier',          2,    2, 'large',    90,   10_300, 1_553, 447,  41_000,  2_100,    84_500,  20_000_000,  20_000, 'medium,large'],
  ['AL027', 'Bombardier CRJ1000',           'CRJX',   'Bombardier',          2,    2, 'large',   104,   11_900, 1_622, 447,  41_000,  2_300,    91_800,  24_000_000,  22_000, 'medium,large'],
  ['AL028', 'McDonnell Douglas MD-11',      'MD11',   'McDonnell Douglas',   3,    2, 'heavy',   298,   51_000, 6_725, 473,  43_000,  9_600,   630_500,  75_000_000,  90_000, 'large'],
  ['AL029', 'McDonnell Douglas MD-11F',     'MD11F',  'McDonnell Douglas',   3,    2, 'heavy',     0,   91_700, 3_592, 473,  43_000,  9_600,   630_500, 118_000_000,  88_000, 'large'],
  ['AL030', 'Boeing 777-200ER',             'B772',   'Boeing',              2,    2, 'heavy',   313,   59_000, 7_065, 482,  43_100,  8_500,   656_000,  86_000_000,  82_000, 'large'],
  ['AL031', 'Boeing 777F',                  'B77F',   'Boeing',              2,    2, 'heavy',     0,  102_000, 4_970, 482,  43_100,  8_600,   766_800, 145_000_000,  84_000, 'large'],
];

// biome-ignore format: a table is read by its columns
const militaryTurboprops: readonly Line[] = [
  ['ML001', 'Airbus A400M Atlas', 'A400M', 'Airbus',   4,    2, 'large',   116,   37_000, 1_780, 410,  40_000, 3_900, 310_852, 150_000_000, 90_000, 'medium,large'],
];

// biome-ignore format: a table is read by its columns
const militaryJets: readonly Line[] = [
  ['ML002', 'Boeing C-17A Globemaster III', 'C17', 'Boeing',   4,    2, 'large',   134,   77_500, 2_400, 450,  45_000, 10_400, 585_000, 218_000_000, 140_000, 'medium,large'],
];

// biome-ignore format: a table is read by its columns
const drones: readonly Line[] = [
  //                                                                                                                   take-off             $ per  can use
  //id      name                   short    maker         eng  crew  size     seats  cargo kg  range  kts  ceiling  l/h    lbs      price  maint.  airports
  ['DL001', 'Joby S4',             'S4',    'Joby',         6,    1, 'small',     4,      100,    87, 174,  10_000,   0, 5_300, 1_300_000,  1_500, 'small,medium,large'],
  ['DL002', 'EHang EH216-S',       'EH216', 'EHang',       16,    1, 'small',     2,      220,    16,  54,   9_800,   0, 1_433,   410_000,    600, 'small,medium,large'],
  ['DL003', 'Volocopter VoloCity', 'VC2X',  'Volocopter',  18,    1, 'small',     1,      200,    19,  49,   6_500,   0, 1_984,   600_000,    700, 'small,medium,large'],
];

/** What all aircraft of a group have in common. */
type Group = Readonly<{
  /**
   * Stored as it is, and also the source of `is_military`, which is 1 for 'Military' alone. Drones
   * can't be bought either, but they get 0. The category doesn't identify a group: 'Turboprop' and
   * 'Military' occur twice in `groups`, because their aircraft differ in `vip` or in `engine`.
   */
  category: AircraftRow['category'];
  /**
   * Stored as `engine_type`. It belongs to the group and not to the line, so a table can't mix
   * kinds of engines. That is why the military aircraft need two tables: the A400M has turboprops
   * and the C-17 has jets, while everything else about their groups is the same.
   */
  engine: 'piston' | 'turboprop' | 'jet' | 'electric';
  /**
   * The flying hours in an aircraft's life, stored as `total_life_hours` for all types of the
   * group. The prices in the tables are fixed figures that were set in proportion to what an
   * aircraft earns in its life, and nothing computes them from this number. Whoever changes it
   * shifts that proportion for the whole group. With 250 hours, the Cessna 172 at 45,000 dollars
   * costs 180 dollars per hour of its life; with 500 hours it would be 90. The life in weeks
   * doesn't depend on the group: it is 52 for all.
   */
  lifeHours: number;
  /**
   * Makes the types of the group eligible for VIP flights: `row` stores 1 if it is set and 0 if it
   * is absent. The flag holds for a whole group, so turboprops are divided into two tables. The
   * TBM 940 gets 1 and the Grand Caravan gets 0, although both have the category 'Turboprop'. To
   * change this for a single type, move its line to the other table.
   */
  vip?: true;
  /** Nobody can buy these aircraft, and no pilot is rated for them. */
  notForSale?: true;
  /**
   * The lines of one table. Groups of the same category continue one numbering: TP002 is in the
   * executive table, between TP001 and TP003 of the ordinary one, and ML001 and ML002 are in
   * different tables as well. A new type therefore needs a number that is free in both tables,
   * because the id becomes the key `aircraft_id` and also the `image_key`.
   */
  types: readonly Line[];
}>;

/**
 * Connects each table with what its aircraft have in common. A table has an effect only through
 * its entry here; without one, its aircraft would be missing from the result, and the compiler
 * wouldn't necessarily object. The order of the entries is the order of the finished list, so it
 * isn't sorted by id: TP002 comes after TP014, because the executive turboprops follow the
 * ordinary ones.
 */
const groups: readonly Group[] = [
  { category: 'Single Piston', engine: 'piston', lifeHours: 250, types: singlePistons },
  { category: 'Multi Piston', engine: 'piston', lifeHours: 250, types: multiPistons },
  { category: 'Turboprop', engine: 'turboprop', lifeHours: 500, types: turboprops },
  { category: 'Turboprop', engine: 'turboprop', lifeHours: 500, vip: true, types: executiveTurboprops },
  { category: 'Jet', engine: 'jet', lifeHours: 1000, vip: true, types: jets },
  { category: 'Airliner', engine: 'jet', lifeHours: 2500, types: airliners },
  { category: 'Military', engine: 'turboprop', lifeHours: 2500, notForSale: true, types: militaryTurboprops },
  { category: 'Military', engine: 'jet', lifeHours: 2500, notForSale: true, types: militaryJets },
  { category: 'Drone', engine: 'electric', lifeHours: 250, notForSale: true, types: drones },
];

/**
 * Combines three sources into one database row: the line gives the figures of the type, the group
 * gives what its aircraft share, and the mission rules give the distances. Yes and no become 1 and
 * 0. For 'SP002' in the first group, this results in `price_new` 45,000, `max_pax` 3,
 * `pax_capable` 1, `total_life_hours` 250, `vip_eligible` 0 and `is_starter` 1. It is a function
 * declaration, so it can be used anywhere in the module, but it reads nothing from `groups`
 * itself.
 */
function row(group: Group, line: Line): AircraftRow {
  // The names must have the same order as the labels of `Line`. The compiler compares types and
  // not names: if `cruiseKts` and `ceilingFt` changed places here, the Cessna 172 would cruise at
  // 14,000 knots and climb to 122 feet without any error message. These are the first twelve of
  // the seventeen columns.
  const [id, name, shortName, maker, engines, crew, size, seats, cargoKg, rangeNm, cruiseKts, ceilingFt, ...rest] = line;
  // The last five columns. `rest` is still a tuple with a type for each position, so `airports`
  // keeps its narrow type and doesn't become a union with the numbers before it. For the Cessna
  // 172 the values are 32, 2,550, 45,000, 900 and 'small,medium'. A column that is inserted among
  // the first twelve moves into these names unless the line above takes it up.
  const [litresPerHour, takeoffLbs, price, maintenance, airports] = rest;
  // Undefined if the mission rules have no entry for this id. That is no error: both fields that
  // depend on it then become null. The two lists are connected by the id alone, so a changed id in
  // a table silently loses its distances unless the rules change too.
  const missions = GENERAL_MISSION_AIRCRAFT.get(id);
  // `notForSale` decides five fields together: `is_new` becomes 0, `pilot_only` becomes 1, and the
  // market region, the market's airport type and the minimum mission distance become null.
  // `allowed_airport_types` keeps its value, because the limits on airports don't depend on a
  // sale. Whether a type takes passengers or cargo follows from its figures: the Beluga XL has 0
  // seats and 50,500 kg, so `pax_capable` is 0 and `cargo_capable` is 1. Fields with a plain
  // number or null, such as `grade`, `mechanic_slot` and `premium_reward_multiplier`, are the same
  // for all types; a type that differs would need a new column or a field in `Group`.
  return {
    aircraft_id: id,
    display_name: name,
    short_name: shortName,
    manufacturer: maker,
    category: group.category,
    grade: null,
    size,
    image_key: id,
    engine_count: engines,
    engine_type: group.engine,
    price_new: price,
    is_starter: id === 'SP002' ? 1 : 0,
    is_new: group.notForSale ? 0 : 1,
    is_military: group.category === 'Military' ? 1 : 0,
    pilot_only: group.notForSale ? 1 : 0,
    range_nm: rangeNm,
    cruise_speed_kts: cruiseKts,
    service_ceiling_ft: ceilingFt,
    mtow_lbs: takeoffLbs,
    fuel_burn_lph: litresPerHour,
    crew_required: crew,
    pax_capable: seats > 0 ? 1 : 0,
    max_pax: seats,
    cargo_capable: cargoKg > 0 ? 1 : 0,
    cargo_capacity_kg: cargoKg,
    vip_eligible: group.vip ? 1 : 0,
    total_life_hours: group.lifeHours,
    base_life_weeks: 52,
    maintenance_cost: maintenance,
    mechanic_slot: 1,
    mechanic_mission_ok: 0,
    allowed_airport_types: airports,
    // Null means that the game never uses this type to compute an offer's reward.
    mission_dist_min_nm: group.notForSale ? null : (missions?.mission_dist_min_nm ?? null),
    dist_profile: missions?.dist_profile ?? null,
    premium_reward_multiplier: 1,
    market_region: group.notForSale ? null : 'GLOBAL',
    market_airport_type: group.notForSale ? null : airports,
  };
}

/**
 * Computed once, when the module is loaded, and shared by all importers. It has to stay below the
 * tables and `groups`: they are constants, and reading them before their lines have run would
 * throw an error. `flatMap` joins the rows of the groups into one flat list and keeps their order,
 * so the list begins with SP001 and ends with DL003. A group with an empty table would simply add
 * nothing.
 */
export const aircraft: readonly AircraftRow[] = groups.flatMap((group) => group.types.map((line) => row(group, line)));
