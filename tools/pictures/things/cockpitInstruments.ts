/** The instruments of a cockpit as flat pictures: round dials and screens. */

const needle = (x: number, y: number, length: number, turn: number, colour = '#fff4e2'): string =>
  `<path d="M${x - 3} ${y + length * 0.2}L${x} ${y - length}L${x + 3} ${y + length * 0.2}Z" fill="${colour}" transform="rotate(${turn} ${x} ${y})"/>`;

/**
 * SVG paints in order, so `face` must come last to lie on top of the disc. The rim makes the whole
 * dial 7 larger in radius than `r`, which matters when dials are spaced.
 */
const dial = (x: number, y: number, r: number, face: string): string =>
  `<circle cx="${x}" cy="${y}" r="${r + 7}" fill="#15171d"/><circle cx="${x}" cy="${y}" r="${r + 3}" fill="none" stroke="#6a707c" stroke-width="2"/><circle cx="${x}" cy="${y}" r="${r}" fill="#1d212b"/>${face}`;

/**
 * Marks begin at the top and go clockwise. With 20 marks and `every` at 2, they are 18 degrees
 * apart and every second one is long and thick. `marks` should be a multiple of `every`, or the
 * rhythm breaks at the top.
 */
const scale = (x: number, y: number, r: number, marks: number, every: number): string =>
  Array.from(
    { length: marks },
    (_, mark) =>
      `<path d="M${x} ${y - r + 4}v${mark % every ? 8 : 15}" stroke="#f4e8d2" stroke-width="${mark % every ? 2 : 4}" transform="rotate(${(360 / marks) * mark} ${x} ${y})"/>`,
  ).join('');

/** The artificial horizon: sky and ground, tilted as the aircraft is. */
const horizon = (
  x: number,
  y: number,
  width: number,
  height: number,
  bank: number,
  id: string,
): string => `<clipPath id="${id}"><rect x="${x}" y="${y}" width="${width}" height="${height}" rx="8"/></clipPath>
  <g clip-path="url(#${id})"><g transform="rotate(${bank} ${x + width / 2} ${y + height / 2})"><rect x="${x - width}" y="${y - height}" width="${width * 3}" height="${height * 1.5}" fill="#3f86d0"/><rect x="${x - width}" y="${y + height / 2}" width="${width * 3}" height="${height * 2}" fill="#8a5f3c"/>
  <path d="M${x - width} ${y + height / 2}H${x + width * 2}" stroke="#fff" stroke-width="4"/>${[-0.24, -0.12, 0.12, 0.24].map((step) => `<path d="M${x + width * (step % 0.24 ? 0.42 : 0.36)} ${y + height * (0.5 + step)}H${x + width * (step % 0.24 ? 0.58 : 0.64)}" stroke="#fff" stroke-width="3"/>`).join('')}</g>
  <path d="M${x + width * 0.26} ${y + height / 2}h${width * 0.14}l${width * 0.05} ${height * 0.05}M${x + width * 0.74} ${y + height / 2}h${-width * 0.14}l${-width * 0.05} ${height * 0.05}" stroke="#ffd24a" stroke-width="7" fill="none"/></g>`;

/** The panel of a light aircraft: six dials, engine gauges, a radio stack. */
export const dialPanel = (engines: 1 | 2): string => {
  // The dials fill two rows of three. Index 4, for instance, lies at 250 + 190 = 440 and 128 + 186
  // = 314. With their rims they are 174 across, so the rows, 186 apart, leave a gap of 12.
  const six = [0, 1, 2, 3, 4, 5].map((index) => [250 + (index % 3) * 190, 128 + Math.floor(index / 3) * 186] as const);
  const faces = six.map(([x, y], index) => {
    const r = 80;
    // The upper middle dial holds the horizon instead of a scale. The horizon draws a square, so a
    // round clip path trims it to the dial. The ids `round` and `gyro` must stay unique within the
    // picture, because clip paths are found by id.
    if (index === 1)
      return dial(
        x,
        y,
        r,
        `<clipPath id="round"><circle cx="${x}" cy="${y}" r="${r}"/></clipPath><g clip-path="url(#round)">${horizon(x - r, y - r, r * 2, r * 2, 3, 'gyro')}</g>`,
      );
    // The angles of the hands, by index. Two angles give a long and a short hand: at index 2, one
    // of about 61 at 40 degrees and one of 40 at 150 degrees. The entry for index 1 is empty
    // because that dial has already returned.
    const turns = [[70], [], [40, 150], [4], [0], [96]][index] ?? [];
    // Index 4 gets 36 marks, one per 10 degrees, with a long one at every 30. The cap in the
    // centre is added after the hands, so that it covers their pivot.
    return dial(
      x,
      y,
      r,
      scale(x, y, r, index === 4 ? 36 : 20, index === 4 ? 3 : 2) +
        turns.map((turn, hand) => needle(x, y, r * (hand ? 0.5 : 0.76), turn)).join('') +
        `<circle cx="${x}" cy="${y}" r="7" fill="#8a909c"/>`,
    );
  });
  // Two engines get eight gauges in two columns, one engine gets five in a single column. With
  // two, index 5 lies at x = 845 + 96 = 941 and y = 80 + 2 × 92 = 264. Each needle is turned 17
  // degrees further than the last, so the gauges don't all read the same.
  const gauges = Array.from({ length: engines === 2 ? 8 : 5 }, (_, index) => {
    const [x, y] = [engines === 2 ? 845 + (index % 2) * 96 : 850, 80 + (engines === 2 ? Math.floor(index / 2) : index) * 92];
    return dial(
      x,
      y,
      36,
      `<path d="M${x - 26} ${y + 14}A30 30 0 1 1 ${x + 26} ${y + 14}" fill="none" stroke="#8fd6a0" stroke-width="6"/>${needle(x, y, 28, 20 + index * 17)}`,
    );
  }).join('');
  // The radios must start to the right of the gauges, which end at 941 + 43 = 984 with two engines
  // and at 893 with one.
  const stack = engines === 2 ? 1040 : 950;
  // The rows are 74 apart and 64 high, so the last ends at 400. The list of texts must have as
  // many entries as there are rows, or a radio would show the word "undefined".
  const radios = Array.from(
    { length: 5 },
    (
      _,
      row,
    ) => `<rect x="${stack}" y="${40 + row * 74}" width="300" height="64" rx="6" fill="#15171d" stroke="#4a505c" stroke-width="2"/><rect x="${stack + 48}" y="${54 + row * 74}" width="200" height="36" fill="#0c1512"/>
    <text x="${stack + 148}" y="${82 + row * 74}" font-family="Pretendard" font-weight="700" font-size="28" text-anchor="middle" fill="#ffb35c">${['118.700', '121.900', '113.6', '7000', '29.92'][row]}</text><circle cx="${stack + 24}" cy="${72 + row * 74}" r="13" fill="#3a404c"/><circle cx="${stack + 276}" cy="${72 + row * 74}" r="13" fill="#3a404c"/>`,
  ).join('');
  // The radios are 300 wide, so this leaves a gap of 30. With two engines the map then spans 1370
  // to 1670, within the panel's 1760.
  const right = stack + 330;
  // All x positions follow `right`, while the heights are fixed. To move the map down, each y
  // would have to change.
  const map = `<rect x="${right}" y="56" width="300" height="220" rx="10" fill="#15171d"/><rect x="${right + 12}" y="68" width="276" height="196" fill="#18314a"/><path d="M${right + 12} 200C${right + 90} 150 ${right + 160} 240 ${right + 288} 170V264H${right + 12}Z" fill="#2f6a55"/><path d="M${right + 60} 250L${right + 140} 150L${right + 230} 90" stroke="#ff8fe0" stroke-width="5" fill="none"/><path d="M${right + 132} 160l10 -24 10 24-10 -6Z" fill="#fff"/>`;
  // The background comes first because later shapes cover earlier ones. The row of switches ends
  // at 804, just left of the fifth gauge in the column for one engine, which begins at 807.
  // Switches 0, 5 and 10 are red.
  return `<svg xmlns="http://www.w3.org/2000/svg" width="1760" height="500"><defs><linearGradient id="a" x2="0" y2="1"><stop stop-color="#343840"/><stop offset="1" stop-color="#22252b"/></linearGradient></defs><rect width="1760" height="500" fill="url(#a)"/>
    ${faces.join('')}${gauges}${radios}${map}${Array.from({ length: 14 }, (_, knob) => `<rect x="${190 + knob * 46}" y="448" width="16" height="30" rx="4" fill="${knob % 5 ? '#d9d2c2' : '#d8574a'}"/>`).join('')}<circle cx="${right + 70}" cy="360" r="36" fill="#1d212b"/><circle cx="${right + 190}" cy="360" r="36" fill="#1d212b"/></svg>`;
};

/**
 * Six figures count down from `from`. The box in the middle lies between the third and the fourth,
 * so it shows `from` less two and a half steps: 280 in steps of 10 gives 255. The other scale, 36
 * in steps of 1, gives 33.5, which is rounded to 34. The box is drawn after the figures and hides
 * those behind it.
 */
const tape = (x: number, y: number, width: number, height: number, from: number, step: number): string =>
  `<rect x="${x}" y="${y}" width="${width}" height="${height}" fill="#1b2334"/>${[0, 1, 2, 3, 4, 5].map((line) => `<text x="${x + width / 2}" y="${y + 34 + (line * (height - 20)) / 6}" font-family="Pretendard" font-weight="500" font-size="22" text-anchor="middle" fill="#e6ecf8">${from - line * step}</text>`).join('')}
  <rect x="${x - 4}" y="${y + height / 2 - 22}" width="${width + 8}" height="44" fill="#05070c" stroke="#fff" stroke-width="3"/><text x="${x + width / 2}" y="${y + height / 2 + 10}" font-family="Pretendard" font-weight="700" font-size="28" text-anchor="middle" fill="#8fffa8">${Math.round(from - step * 2.5)}</text>`;

/** The primary flight display: an artificial horizon between two scales. */
const flightDisplay = (
  x: number,
  y: number,
  id: string,
): string => `<rect x="${x}" y="${y}" width="420" height="340" rx="12" fill="#07090f"/>${horizon(x + 84, y + 20, 252, 210, -4, id)}${tape(x + 12, y + 20, 64, 210, 280, 10)}${tape(x + 344, y + 20, 66, 210, 36, 1)}
  <path d="M${x + 100} ${y + 340}A110 110 0 0 1 ${x + 320} ${y + 340}" fill="#1b2334" stroke="#e6ecf8" stroke-width="3"/><path d="M${x + 210} ${y + 240}V${y + 330}" stroke="#ff8fe0" stroke-width="5"/>`;

/** The navigation display: a compass arc with the route in it. */
const mapDisplay = (
  x: number,
  y: number,
): string => `<rect x="${x}" y="${y}" width="420" height="340" rx="12" fill="#07090f"/><g fill="none" stroke="#c9d4ea" stroke-width="3"><path d="M${x + 30} ${y + 200}A190 190 0 0 1 ${x + 390} ${y + 200}"/><path d="M${x + 110} ${y + 240}A110 110 0 0 1 ${x + 310} ${y + 240}" stroke-dasharray="10 10"/></g>
  <path d="M${x + 210} ${y + 300}V${y + 190}L${x + 270} ${y + 120}L${x + 250} ${y + 40}" stroke="#ff8fe0" stroke-width="6" fill="none"/><path d="M${x + 210} ${y + 280}l14 34h-28Z" fill="#fff"/><g fill="#5fd6ff"><circle cx="${x + 210}" cy="${y + 190}" r="8"/><circle cx="${x + 270}" cy="${y + 120}" r="8"/></g><ellipse cx="${x + 120}" cy="${y + 130}" rx="46" ry="26" fill="#3fae6a"/><ellipse cx="${x + 122}" cy="${y + 130}" rx="22" ry="12" fill="#ffd24a"/>`;

/**
 * Four gauges in two rows, each an arc of 270 degrees from the left over the top to the bottom,
 * above three bars of 300, 240 and 180. It takes no id because it uses no clip path; `glassPanel`
 * passes one all the same, which does no harm.
 */
const engineDisplay = (x: number, y: number): string =>
  `<rect x="${x}" y="${y}" width="420" height="340" rx="12" fill="#07090f"/>${[0, 1, 2, 3]
    .map((gauge) => {
      const [cx, cy] = [x + 120 + (gauge % 2) * 180, y + 90 + Math.floor(gauge / 2) * 120];
      return `<path d="M${cx - 46} ${cy}A46 46 0 1 1 ${cx} ${cy + 46}" fill="none" stroke="#c9d4ea" stroke-width="5"/>${needle(cx, cy, 42, 70 + gauge * 6, '#8fffa8')}`;
    })
    .join(
      '',
    )}${[0, 1, 2].map((line) => `<rect x="${x + 60}" y="${y + 280 + line * 18}" width="${300 - line * 60}" height="9" fill="#8fb4ff"/>`).join('')}`;

/** The panel of a jet: screens side by side below a row of knobs. */
export const glassPanel = (screens: 3 | 5): string => {
  // The drawing functions can stand in one list because each takes a position first. Both layouts
  // begin and end with a flight display.
  const kinds =
    screens === 3
      ? [flightDisplay, mapDisplay, flightDisplay]
      : [flightDisplay, mapDisplay, engineDisplay, mapDisplay, flightDisplay];
  // Each screen takes 460, and 40 are added for the margins: three screens give 1420, five give
  // 2340. The picture's proportions thus differ between the two, which whoever places it has to
  // allow for.
  const width = screens * 460 + 40;
  // A frame is 452 wide and its screen 420, hence the inset of 16 between 24 and 40.
  // `view${index}` gives each screen its own id. Without that, both horizons would use the same
  // clip path, and one of them would be cut off at the other's place. The windows above are spaced
  // by shares of the width but are 76 wide in either layout.
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="500"><defs><linearGradient id="a" x2="0" y2="1"><stop stop-color="#373c46"/><stop offset="1" stop-color="#262a32"/></linearGradient></defs><rect width="${width}" height="500" fill="url(#a)"/>
    <rect x="${width * 0.2}" y="14" width="${width * 0.6}" height="70" rx="10" fill="#1c2027"/>${Array.from({ length: 9 }, (_, knob) => `<rect x="${width * 0.22 + knob * width * 0.064}" y="26" width="76" height="26" fill="#0c1512"/><text x="${width * 0.22 + knob * width * 0.064 + 38}" y="47" font-family="Pretendard" font-weight="700" font-size="21" text-anchor="middle" fill="#ffb35c">${250 + knob * 37}</text><circle cx="${width * 0.22 + knob * width * 0.064 + 38}" cy="67" r="10" fill="#8a909c"/>`).join('')}
    ${kinds.map((draw, index) => `<rect x="${24 + index * 460}" y="100" width="452" height="372" rx="16" fill="#14171d"/>${draw(40 + index * 460, 116, `view${index}`)}`).join('')}</svg>`;
};
