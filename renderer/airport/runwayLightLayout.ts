/**
 * Places the lamps of a runway's lights in a drawing that is 620 wide and 112 high. Aircraft approach the runway from the left.
 */

interface Lamp {
  readonly x: number;
  readonly y: number;
  readonly color: 'white' | 'red' | 'green';
}

export const RUNWAY_CENTRE_Y = 65;

const CENTERLINE_X = [28, 46, 64, 82, 100, 118, 136, 154, 172, 190];
export const RUNWAY_LIGHT_X = [276, 296, 316, 336, 356, 376, 396, 416, 436, 456];

const systemsWithThreshold = [
  'ALSF-1',
  'ALSF-2',
  'MALS',
  'MALSF',
  'MALSR',
  'SALS',
  'SALSF',
  'SSALS',
  'SSALF',
  'SSALR',
  'CALVERT',
  'CALVERT II',
];

const steps = (from: number, to: number, step: number): number[] =>
  Array.from({ length: Math.floor((to - from) / step) + 1 }, (_, place) => from + place * step);

const column = (color: Lamp['color'], x: number, rows: readonly number[]): Lamp[] => rows.map((y) => ({ x, y, color }));

const crossbar = (x: number, half: number): Lamp[] =>
  column('white', x, steps(RUNWAY_CENTRE_Y - half, RUNWAY_CENTRE_Y + half, 8));

const crossbars = (system: string): Lamp[] => {
  const has = (...parts: readonly string[]) => parts.some((part) => system.includes(part));
  if (has('MALSR', 'MALSF', 'SSALR', 'SSALF', 'SALSF')) return crossbar(118, 24);
  if (has('ALSF', 'CALVERT')) return [...crossbar(100, has('II', '-2') ? 34 : 25), ...crossbar(154, 17)];
  return has('MALS', 'SALS') ? crossbar(136, 16) : [];
};

/** Adds the red lamps, which show a pilot the last stretch before the runway. */
const withRedLamps = (system: string, white: readonly Lamp[]): readonly Lamp[] => {
  if (['ALSF-1', 'SALS', 'SALSF'].includes(system)) {
    return [
      ...white.filter(({ x }) => x < 190),
      ...column('red', 188, steps(50, 80, 5)),
      ...column('red', 198, [32, 38, 44, 86, 92, 98]),
    ];
  }
  const sides = ['ALSF-2', 'CALVERT II'].includes(system) ? [154, 172, 190] : [];
  return [...white, ...sides.flatMap((x) => column('red', x, [38, 43, 48, 82, 87, 92]))];
};

/** Returns the lamps of the approach lights that have this name. The list is empty for a runway without approach lights. */
export const approachLightPoints = (name: string | null | undefined): readonly Lamp[] => {
  const system = (name ?? 'NONE').toUpperCase();
  if (system === 'NONE') return [];
  const centerline = ['ODALS', 'RAIL'].includes(system) ? CENTERLINE_X.slice(3) : CENTERLINE_X;
  const beside = ['CALVERT', 'CALVERT II'].includes(system) ? [46, 64, 82, 118, 136] : [];
  const white = [
    ...centerline.flatMap((x) => column('white', x, [RUNWAY_CENTRE_Y])),
    ...crossbars(system),
    ...beside.flatMap((x) => column('white', x, [57, 73])),
  ];
  const threshold = systemsWithThreshold.includes(system) ? column('green', 206, steps(35, 95, 6)) : [];
  return [...withRedLamps(system, white), ...threshold];
};

/** How many lamps each row of a visual guidance system has. */
const layouts: Readonly<Record<string, readonly number[]>> = {
  'PAPI 2': [2],
  'PAPI 4': [4],
  'VASI 2-1': [1, 1],
  'VASI 2-2': [2, 2],
  'VASI 2-3': [3, 3],
  'VASI 3-1': [1, 1, 1],
  'VASI 3-2': [2, 2, 2],
  'VASI 3-3': [2, 3, 3],
  PVASI: [1],
};

interface GlidePathLamp {
  readonly row: number;
  readonly column: number;
  readonly isRed: boolean;
}

/** Returns the lamps in the colours that a pilot on the correct glide path sees, or null for an unknown system. */
export const listGlidePathLamps = (type: string): readonly GlidePathLamp[] | null => {
  const system = type.toUpperCase();
  const rows = Object.hasOwn(layouts, system) ? layouts[system] : undefined;
  if (!rows) return null;
  return rows.flatMap((lamps, row) =>
    Array.from({ length: lamps }, (_, place) => ({
      row,
      column: place,
      isRed: system.startsWith('PAPI') ? place < lamps / 2 : system.startsWith('VASI') && row === 0,
    })),
  );
};
