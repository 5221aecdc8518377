/** Flat pictures for walls and screens, such as maps and boards, and a few for floors and desks: a carpet, a logbook, a chart. */
import { readFileSync } from 'node:fs';
import { feature } from 'topojson-client';
import { palette } from '../palette.ts';

/**
 * The type is taken from the first parameter of `feature`, so it stays in step with what that
 * function accepts.
 */
type Topology = Parameters<typeof feature>[0];
/**
 * The path is relative to the working directory, and the file is read as soon as this module is
 * imported. A program that imports it, even indirectly through the workshop, has to run from the
 * folder that holds `node_modules`.
 */
const atlas = JSON.parse(readFileSync('node_modules/world-atlas/land-110m.json', 'utf8')) as Topology;
/**
 * Takes the first object in the atlas, whatever its name is. It is undefined if the atlas has no
 * objects, which `worldLandPath` checks before use.
 */
const [continents] = Object.values(atlas.objects);

/**
 * One closed line of points. Each point is a longitude and a latitude in degrees.
 */
type Ring = readonly (readonly number[])[];

/**
 * Returns the shapes that draw a coast on the map. A coast that crosses the 180th meridian is cut off at one edge of the map, so
 * a copy of it is added at the other edge.
 */
const pieces = (ring: Ring): Ring[] => {
  // The degrees to add to the points from here on, so that the line continues past the edge
  // instead of jumping to the other side of the map. It is carried from point to point, so the
  // points have to be handled in order.
  let turn = 0;
  const whole = ring.map(([x = 0, y = 0], index) => {
    // This is the longitude as it stands in the input, without `turn`, because the jump has to be
    // measured between two raw values. The first point has none before it and is compared with
    // itself, which gives no jump.
    const before = ring[index - 1]?.[0] ?? x;
    // Neighbouring points more than 180 degrees apart are taken to cross the 180th meridian. From
    // 179 to -179 the longitude falls by 358, so `turn` becomes 360 and the second point is placed
    // at 181, two degrees further on.
    if (Math.abs(x - before) > 180) turn += x < before ? 360 : -360;
    return [x + turn, y];
  });
  // These are read after the jumps are removed. A closed coast that does not go around the earth
  // ends at the longitude where it began, while one that does ends 360 degrees away. An empty ring
  // gives 0 for both.
  const [[first = 0] = [], [last = 0] = []] = [whole[0], whole.at(-1)];
  // The coast of Antarctica goes around the whole earth. Its shape is closed along the lower edge of the map.
  if (Math.abs(last - first) > 180) whole.push([last, -90], [first, -90]);
  // The sign lets one test serve both edges: for 180 it looks for a longitude above 180, and for
  // -180 for one below -180. A point exactly on the edge does not count.
  const reaches = (to: number) => whole.some(([x = 0]) => x * Math.sign(to) > Math.abs(to));
  const turned = (by: number) => whole.map(([x = 0, y = 0]) => [x + by, y]);
  // A coast from 170 to 190 is returned as it is and again from -190 to -170. On the map these are
  // 350 to 370 and -10 to 10, and the view box of the pictures hides what hangs over. A coast
  // within the edges is returned alone.
  return [whole, ...(reaches(180) ? [turned(-360)] : []), ...(reaches(-180) ? [turned(360)] : [])];
};

/** All land on earth as an SVG path, on a map that is 360 wide and 180 high. */
export const worldLandPath = ((): string => {
  // This runs while the module loads, so an atlas without objects stops the import and not the
  // drawing of a single map.
  if (!continents) throw new Error('NO_LAND');
  const found = feature(atlas, continents);
  // `feature` returns a collection for a group of geometries and a single feature otherwise. Both
  // become a list here.
  const shapes = 'features' in found ? found.features : [found];
  // A single polygon is wrapped in a list so that it has the same depth as a multipolygon. `flat`
  // then leaves separate rings, holes included, and other kinds of geometry add nothing. The y
  // axis of SVG points down, so latitude is subtracted from 90: longitude 10 and latitude 50
  // become 190 and 40. One decimal keeps the path short.
  return shapes
    .flatMap(({ geometry }) =>
      geometry.type === 'MultiPolygon' ? geometry.coordinates : geometry.type === 'Polygon' ? [geometry.coordinates] : [],
    )
    .flat()
    .flatMap(pieces)
    .map((ring) => `M${ring.map(([x = 0, y = 0]) => `${(x + 180).toFixed(1)} ${(90 - y).toFixed(1)}`).join('L')}Z`)
    .join('');
})();

/**
 * Points in the units of `worldLandPath`, so x is the longitude plus 180 and y is 90 minus the
 * latitude. The order matters, because `routes` uses the first three as starting points.
 */
const cities = [
  [307, 52.5],
  [319.7, 54.5],
  [180, 38.5],
  [182.3, 41],
  [106, 49.3],
  [61.7, 56],
  [282, 88],
  [235, 65],
  [133, 113],
  [331, 124],
] as const;

/**
 * Draws one curve to each city after the first, nine in all. The colour goes into the markup as it
 * is, so it has to be a valid SVG colour.
 */
const routes = (colour: string): string =>
  cities
    .slice(1)
    .map(([x, y], index) => {
      // `index` counts from the second city, so the target is `cities[index + 1]` and the start is
      // one of the first three. Index 3 joins the fifth city to the first. The start comes before
      // the target in the list, so no route ends where it began. The fallback is there for the
      // type checker.
      const [fromX, fromY] = cities[index % 3] ?? [0, 0];
      // The control point lies halfway along and above the higher end by 16 percent of the
      // horizontal distance, so longer routes bend more. From (307, 52.5) to (319.7, 54.5) it is
      // at about (313.35, 50.47).
      return `<path d="M${fromX} ${fromY}Q${(fromX + x) / 2} ${Math.min(fromY, y) - Math.abs(x - fromX) * 0.16} ${x} ${y}" fill="none" stroke="${colour}" stroke-width="0.7"/>`;
    })
    .join('');

/**
 * Both maps draw these dots after the routes, so that they cover the ends of the lines.
 */
const marks = (colour: string): string =>
  cities.map(([x, y]) => `<circle cx="${x}" cy="${y}" r="1.7" fill="${colour}"/>`).join('');

/** An old school map in earth colours, with strings between pins. */
export const wallMap = (): string => `<svg xmlns="http://www.w3.org/2000/svg" width="1400" height="640" viewBox="0 8 360 164">
  <rect y="8" width="360" height="164" fill="#b9cbc6"/><path d="${worldLandPath}" fill="#d9bd8a" stroke="#8c6a4a" stroke-width="0.5"/>
  <path d="${[30, 60, 90, 120, 150].map((y) => `M0 ${y}H360`).join('')}${[60, 120, 180, 240, 300].map((x) => `M${x} 0V180`).join('')}" stroke="#7d9a98" stroke-width="0.3"/>
  ${routes('#b5483c')}${marks('#e2543f')}<rect x="2" y="10" width="356" height="160" fill="none" stroke="#8c6a4a" stroke-width="1.2"/></svg>`;

/** A world map with routes, as it looks on a dark screen. */
export const screenMap = (): string => `<svg xmlns="http://www.w3.org/2000/svg" width="1400" height="640" viewBox="0 8 360 164">
  <rect y="8" width="360" height="164" fill="#14203e"/><path d="${worldLandPath}" fill="#2f4c7c" stroke="#6f9bd0" stroke-width="0.4"/>${routes('#ffc07a')}${marks('#fff0d6')}</svg>`;

/** A list of departures. Its words are only blocks, which look like text from afar. */
export const flightBoard = (): string => `<svg xmlns="http://www.w3.org/2000/svg" width="900" height="520">
  <rect width="900" height="520" fill="#10182f"/><rect width="900" height="64" fill="#263a66"/><rect x="30" y="22" width="220" height="20" fill="#ffe2b8"/>
  ${Array.from({ length: 9 }, (_, line) => {
    const y = 88 + line * 47;
    const tones = ['#8fe0b0', '#ffd48a', '#ff9d82'];
    return `<rect x="30" y="${y}" width="74" height="16" fill="#dfe9ff"/><rect x="134" y="${y}" width="${90 + ((line * 53) % 80)}" height="16" fill="#9db8e4"/><rect x="330" y="${y}" width="${120 + ((line * 37) % 90)}" height="16" fill="#9db8e4"/><rect x="640" y="${y}" width="60" height="16" fill="#dfe9ff"/><rect x="750" y="${y - 4}" width="110" height="24" rx="6" fill="${tones[(line * 5) % 3]}"/>`;
  }).join('')}</svg>`;

/** A weather radar with its sweep. */
export const radarScreenPicture =
  (): string => `<svg xmlns="http://www.w3.org/2000/svg" width="700" height="420"><defs><radialGradient id="a"><stop stop-color="#1f5a56"/><stop offset="1" stop-color="#0d1c2c"/></radialGradient></defs>
  <rect width="700" height="420" fill="#0d1528"/><circle cx="350" cy="210" r="196" fill="url(#a)"/><g fill="none" stroke="#5fc3a6" stroke-width="2"><circle cx="350" cy="210" r="194"/><circle cx="350" cy="210" r="130"/><circle cx="350" cy="210" r="66"/><path d="M350 14V406M154 210H546"/></g>
  <path d="M350 210L470 58A194 194 0 0 1 520 118Z" fill="#8fffd2" opacity="0.45"/><g fill="#ffd48a"><ellipse cx="290" cy="130" rx="40" ry="22"/><ellipse cx="420" cy="280" rx="54" ry="26" fill="#ff9d82"/><circle cx="250" cy="262" r="5"/><circle cx="392" cy="160" r="5"/></g></svg>`;

/** Cards and notes pinned to cork. */
export const pinBoard =
  (): string => `<svg xmlns="http://www.w3.org/2000/svg" width="900" height="600"><rect width="900" height="600" fill="#b58a5c"/>
  ${Array.from({ length: 220 }, (_, spot) => `<circle cx="${(spot * 131) % 900}" cy="${(spot * spot * 17) % 600}" r="${2 + (spot % 4)}" fill="${spot % 2 ? '#a47a4e' : '#c69c6c'}"/>`).join('')}
  ${[
    [60, 50, 190, 130, -4, '#f6efdf'],
    [290, 40, 150, 190, 3, '#f3d59a'],
    [490, 60, 210, 140, -2, '#dfe8ea'],
    [730, 50, 130, 130, 5, '#f0b49a'],
    [70, 240, 150, 150, 3, '#cfe0c4'],
    [260, 290, 220, 150, -3, '#f6efdf'],
    [520, 250, 140, 190, 4, '#f6efdf'],
    [700, 240, 160, 120, -4, '#f3d59a'],
    [90, 440, 200, 120, -2, '#f0b49a'],
    [700, 410, 150, 140, 3, '#dfe8ea'],
  ]
    .map(([x, y, w, h, turn, colour]) => {
      const lines = Array.from(
        { length: 4 },
        (_, line) =>
          `<rect x="${Number(x) + 18}" y="${Number(y) + 34 + line * 22}" width="${Number(w) * (0.75 - (line % 3) * 0.16)}" height="7" fill="#6b5a60" opacity="0.6"/>`,
      ).join('');
      return `<g transform="rotate(${turn} ${Number(x) + Number(w) / 2} ${y})"><rect x="${x}" y="${y}" width="${w}" height="${h}" fill="${colour}"/>${lines}<circle cx="${Number(x) + Number(w) / 2}" cy="${Number(y) + 12}" r="8" fill="${palette.signal}"/></g>`;
    })
    .join('')}</svg>`;

/** A travel poster: a plane over hills at sunset. */
export const poster = (variant: number): string => {
  // The first two colours are the sky from top to bottom, the third is the hills and the fourth
  // the ground in front. `variant` has to be a whole number from 0 up, since otherwise no row is
  // found and the colours are undefined.
  const [high, middle, low, near] =
    [
      ['#2f4f7f', '#f0a878', '#b9567a', '#4a2f5c'],
      ['#2f7f86', '#f3d59a', '#5c8f7a', '#26484f'],
      ['#5d3a6b', '#f4a950', '#c65a4f', '#3a2444'],
    ][variant % 3] ?? [];
  // The shapes are painted from back to front, so the hills cover the lower part of the sun. The
  // sun moves 60 to the left with each variant, to 260, 200 and 140. This does not start again
  // after three, so variant 3 has the colours of variant 0 but its sun at 80. `radarScreenPicture`
  // also has a gradient with the id `a`, so the two would clash if they were put inline in one
  // page.
  return `<svg xmlns="http://www.w3.org/2000/svg" width="420" height="600"><defs><linearGradient id="a" x2="0" y2="1"><stop stop-color="${high}"/><stop offset="0.7" stop-color="${middle}"/></linearGradient></defs>
    <rect width="420" height="600" fill="url(#a)"/><circle cx="${260 - variant * 60}" cy="300" r="74" fill="#fff0d0"/><path d="M0 380L90 300L170 360L270 270L420 390V600H0Z" fill="${low}"/><path d="M0 470C120 410 250 440 420 400V600H0Z" fill="${near}"/>
    <path d="M60 190L250 130L300 128L250 152L190 172L150 236L132 242L152 184L96 202L80 222L66 224L72 200Z" fill="#fffaf0"/><rect x="60" y="520" width="300" height="30" fill="#fff0d0"/></svg>`;
};

/**
 * Each stripe is a frame that lies 22 further in than the one before. With four stripes, the
 * innermost frame just touches the outer tips of the row of diamonds, and a fifth would run behind
 * them. From the ninth on, a frame would turn inside out. There has to be at least one stripe,
 * because the diamonds take their colours from the same list in turn.
 */
export const stripedCarpetTexture = (
  ground: string,
  stripes: readonly string[],
): string => `<svg xmlns="http://www.w3.org/2000/svg" width="600" height="400"><rect width="600" height="400" fill="${ground}"/>
  ${stripes.map((colour, index) => `<path d="M${30 + index * 22} ${30 + index * 22}H${570 - index * 22}V${370 - index * 22}H${30 + index * 22}Z" fill="none" stroke="${colour}" stroke-width="8"/>`).join('')}
  ${Array.from({ length: 5 }, (_, spot) => `<path d="M${140 + spot * 80} 160L${180 + spot * 80} 200L${140 + spot * 80} 240L${100 + spot * 80} 200Z" fill="${stripes[spot % stripes.length]}"/>`).join('')}</svg>`;

/** An open logbook, a few lines of it filled in. */
export const logbook =
  (): string => `<svg xmlns="http://www.w3.org/2000/svg" width="840" height="560"><rect width="840" height="560" fill="#f1e9d8"/>
  <path d="M420 0V560" stroke="#b9a98c" stroke-width="10" opacity="0.5"/>
  ${Array.from({ length: 15 }, (_, line) => `<path d="M30 ${70 + line * 32}H396M444 ${70 + line * 32}H810" stroke="#9db0bf" stroke-width="2"/>`).join('')}
  ${[110, 190, 300, 520, 610, 720].map((x) => `<path d="M${x} 40V520" stroke="#d49a86" stroke-width="2"/>`).join('')}
  ${Array.from({ length: 36 }, (_, word) => {
    const [column, line] = [word % 6, Math.floor(word / 6)];
    return `<path d="M${[40, 120, 204, 454, 530, 622][column]} ${96 + line * 32}q8 -14 14 -2t14 -4t12 2${column % 2 ? 't16 -4' : ''}" fill="none" stroke="#2f4563" stroke-width="4"/>`;
  }).join('')}</svg>`;

/** An approach chart: the runway, the way down to it, and a table of heights. */
export const approachChart =
  (): string => `<svg xmlns="http://www.w3.org/2000/svg" width="420" height="600"><rect width="420" height="600" fill="#f3f3ec"/>
  <g fill="none" stroke="#3a4658" stroke-width="3"><rect x="16" y="16" width="388" height="568"/><path d="M16 90H404M16 400H404M16 480H404M145 400V584M275 400V584"/></g>
  <rect x="30" y="34" width="150" height="16" fill="#3a4658"/><rect x="30" y="60" width="90" height="10" fill="#7f8a99"/><circle cx="210" cy="240" r="128" fill="none" stroke="#9db0bf" stroke-width="2"/>
  <path d="M60 340C90 300 120 330 150 290S250 330 330 250" fill="#c9dbcf"/><path d="M196 236L232 252" stroke="#22304a" stroke-width="12"/><path d="M214 244L120 130M214 244L300 350" stroke="#b5483c" stroke-width="3" stroke-dasharray="12 8"/>
  <path d="M30 460L130 440L250 418H390" fill="none" stroke="#b5483c" stroke-width="4"/>${Array.from({ length: 9 }, (_, cell) => `<rect x="${34 + (cell % 3) * 130}" y="${500 + Math.floor(cell / 3) * 26}" width="70" height="9" fill="#7f8a99"/>`).join('')}</svg>`;

/** Spanners, pliers and hammers on a board with holes. */
export const toolWall =
  (): string => `<svg xmlns="http://www.w3.org/2000/svg" width="1200" height="504"><rect width="1200" height="504" fill="#b8a88c"/>
  <g fill="#8f8069">${Array.from({ length: 480 }, (_, hole) => `<circle cx="${20 + (hole % 40) * 29.7}" cy="${20 + Math.floor(hole / 40) * 42}" r="3"/>`).join('')}</g>
  <g fill="#5a6474">${Array.from({ length: 9 }, (_, tool) => `<path transform="translate(${70 + tool * 46} 60) scale(1 ${1.5 - tool * 0.09})" d="M-8 0a15 15 0 1 0 16 0V14H-8Z M-6 24H6V120H-6Z M-8 124a14 14 0 1 0 16 0Z"/>`).join('')}</g>
  ${Array.from({ length: 6 }, (_, tool) => `<path d="M${530 + tool * 50} 60H${546 + tool * 50}V150H${530 + tool * 50}Z" fill="${['#c8463a', '#3f6d78', '#d9a866'][tool % 3]}"/><path d="M${535 + tool * 50} 150H${541 + tool * 50}V230H${535 + tool * 50}Z" fill="#7a8494"/>`).join('')}
  <g><path d="M900 70H1000V104H900Z" fill="#5a6474"/><path d="M940 104H960V260H940Z" fill="#a06b42"/><path d="M1050 60Q1080 110 1060 160L1100 270H1080L1048 180L1030 270H1010L1034 160Q1014 110 1038 60Z" fill="#c8463a"/></g>
  <g fill="none" stroke="#3a4250" stroke-width="12"><circle cx="150" cy="380" r="62"/><circle cx="150" cy="380" r="42"/></g><path d="M280 330H620V352H280Z M280 400H560V420H280Z" fill="#7a8494"/><path d="M700 320L840 320L850 440H690Z" fill="#d9a866"/><rect x="920" y="330" width="200" height="120" fill="#efe7d6"/><path d="M940 356H1100M940 384H1080M940 412H1096" stroke="#8a7f74" stroke-width="8"/></svg>`;
