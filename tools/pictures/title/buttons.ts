/** The four buttons of the title menu. Each shows a view at a different hour. */
import { createRasterizedDrawing, type Drawing } from '../drawing.ts';

interface Button {
  readonly file: string;
  readonly text: string;
  /** The colours of the sky from top to bottom. */
  readonly sky: readonly [string, string, string];
  readonly hills: readonly [string, string];
  /** SVG for the right part of the button, which is 360 wide and 180 high. The hills are inserted where it says `HILLS`. */
  readonly view: string;
}

const plane = (x: number, y: number, size: number, turn: number, colour: string): string =>
  `<path transform="translate(${x} ${y}) rotate(${turn}) scale(${size})" fill="${colour}" d="M-30 2C-22 -4 -8 -6 8 -5L16 -6C24 -6 30 -3 32 0C30 3 24 5 16 5L4 5L-14 24L-20 24L-10 5L-22 4L-28 11L-32 11Z M4 -5L-8 -18L-13 -18L-8 -5Z M-24 0L-34 -14L-40 -14L-33 2Z"/>`;

const stars = (count: number): string =>
  Array.from({ length: count }, (_, star) => {
    const [x, y] = [(star * 83) % 356, (star * star * 37 + star * 11) % 84];
    return `<circle cx="${x}" cy="${y}" r="${0.7 + (star % 4) * 0.35}" fill="#fff3df" opacity="${0.45 + (star % 3) * 0.2}"/>`;
  }).join('');

const buttons: readonly Button[] = [
  {
    file: 'newgame',
    text: 'New Game',
    sky: ['#5a4f92', '#e08a84', '#ffc887'],
    hills: ['#a8607a', '#5d3a6b'],
    // The sun rises at the end of a runway.
    view: `<circle cx="214" cy="112" r="64" fill="#ffe2a8" opacity="0.35" filter="url(#soft)"/><circle cx="214" cy="112" r="24" fill="#fff1cf"/>
      HILLS<path d="M208 126L220 126L292 180L136 180Z" fill="#3a2a52"/><path d="M213 130L215 130L216 138L212 138Z M211.500 144L216.500 144L218 156L210 156Z M209 163L219 163L221 180L207 180Z" fill="#ffe9cf"/>
      ${[0, 1, 2, 3].map((lamp) => `<circle cx="${203 - lamp * lamp * 5 - lamp * 5}" cy="${130 + lamp * lamp * 4 + lamp * 3}" r="${1.4 + lamp * 0.6}" fill="#fff1cf"/><circle cx="${225 + lamp * lamp * 5 + lamp * 5}" cy="${130 + lamp * lamp * 4 + lamp * 3}" r="${1.4 + lamp * 0.6}" fill="#fff1cf"/>`).join('')}`,
  },
  {
    file: 'flynow',
    text: 'Fly Now',
    sky: ['#3f6fae', '#8fb8d8', '#f3e2c6'],
    hills: ['#7fa3b4', '#4b7384'],
    view: `<g fill="#fff8ee"><ellipse cx="80" cy="112" rx="66" ry="17" opacity="0.75" filter="url(#haze)"/><ellipse cx="120" cy="98" rx="44" ry="17" opacity="0.75" filter="url(#haze)"/><ellipse cx="312" cy="84" rx="58" ry="12" opacity="0.7" filter="url(#haze)"/></g>HILLS
      <path d="M30 150C110 140 180 112 222 80" stroke="#fff8ee" stroke-width="5" stroke-linecap="round" opacity="0.55" fill="none" filter="url(#haze)"/>${plane(238, 66, 1.5, -26, '#fffaf2')}`,
  },
  {
    file: 'options',
    text: 'Options',
    sky: ['#2c2a55', '#6b4a7c', '#d98a78'],
    hills: ['#6b466f', '#3f2c56'],
    // Two instruments, lit from within.
    view: `HILLS${[
      [176, 96, 62, 38],
      [298, 108, 48, -52],
    ]
      .map(
        ([
          x = 0,
          y = 0,
          r = 0,
          turn = 0,
        ]) => `<circle cx="${x}" cy="${y}" r="${r + 7}" fill="#1a1430"/><circle cx="${x}" cy="${y}" r="${r}" fill="url(#dial)" stroke="#ffd9b0" stroke-width="2"/>
          ${Array.from({ length: 12 }, (_, mark) => `<path d="M${x} ${y - r + 6}v${mark % 3 ? 6 : 11}" stroke="#ffe9cf" stroke-width="${mark % 3 ? 1.6 : 3}" transform="rotate(${mark * 30} ${x} ${y})"/>`).join('')}
          <path d="M${x - 2.5} ${y + 12}L${x} ${y - r + 16}L${x + 2.5} ${y + 12}Z" fill="#ff8f5c" transform="rotate(${turn} ${x} ${y})"/><circle cx="${x}" cy="${y}" r="5" fill="#ffe9cf"/>`,
      )
      .join('')}`,
  },
  {
    file: 'exit',
    text: 'Exit',
    sky: ['#141a3a', '#2c3768', '#5c5f94'],
    hills: ['#2f3766', '#1c2247'],
    // The hangar is closed for the night; one lamp is left on.
    view: `${stars(34)}<circle cx="306" cy="40" r="34" fill="#ffe9cf" opacity="0.14" filter="url(#soft)"/><path d="M312 22A20 20 0 1 0 324 50A16 16 0 0 1 312 22Z" fill="#fff1d8"/>HILLS
      <path d="M126 150V104L192 78L258 104V150Z" fill="#252c54"/><path d="M118 107L192 76L266 107L262 98L192 68L122 98Z" fill="#3c4478"/>
      <path d="M146 150V112H238V150Z" fill="#313a69"/><path d="M169 112V150M192 112V150M215 112V150" stroke="#232a50" stroke-width="2"/>
      <ellipse cx="192" cy="152" rx="62" ry="9" fill="#ffc983" opacity="0.55" filter="url(#haze)"/><path d="M192 104L164 150H220Z" fill="#ffd9a0" opacity="0.35"/><circle cx="192" cy="101" r="4.500" fill="#fff1d8"/>`,
  },
];

const width = 840;
const height = 180;

const draw = ({ text, sky, hills, view }: Button): string => {
  const [high, middle, low] = sky;
  const rows = `<path d="M-200 116C-150 108 -90 134 -40 126S70 124 110 118S190 104 236 118S320 102 360 114V180H-200Z" fill="${hills[0]}"/><path d="M-200 150C-140 142 -60 156 0 150S110 148 170 142S290 148 360 136V180H-200Z" fill="${hills[1]}"/>`;
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${width + 40}" height="${height + 40}" viewBox="-20 -16 ${width + 40} ${height + 40}"><defs>
    <linearGradient id="sky" x2="0" y2="1"><stop stop-color="${high}"/><stop offset="0.55" stop-color="${middle}"/><stop offset="0.85" stop-color="${low}"/></linearGradient>
    <linearGradient id="shade"><stop offset="0.35" stop-color="#1c1538"/><stop offset="0.85" stop-color="#1c1538" stop-opacity="0"/></linearGradient>
    <linearGradient id="rim" x2="0" y2="1"><stop stop-color="#fff3df" stop-opacity="0.95"/><stop offset="0.5" stop-color="#ffb380" stop-opacity="0.5"/><stop offset="1" stop-color="#ff8f5c" stop-opacity="0.75"/></linearGradient>
    <linearGradient id="letters" x2="0" y2="1"><stop offset="0.2" stop-color="#fffaf2"/><stop offset="1" stop-color="#ffdcb8"/></linearGradient>
    <radialGradient id="dial"><stop stop-color="#4a3a68"/><stop offset="1" stop-color="#241b40"/></radialGradient>
    <filter id="soft" x="-100%" y="-100%" width="300%" height="300%"><feGaussianBlur stdDeviation="14"/></filter>
    <filter id="haze" x="-30%" y="-80%" width="160%" height="260%"><feGaussianBlur stdDeviation="5"/></filter>
    <filter id="drop" x="-10%" y="-30%" width="120%" height="170%"><feGaussianBlur stdDeviation="7"/></filter>
    <clipPath id="edge"><rect width="${width}" height="${height}" rx="46"/></clipPath></defs>
    <rect x="2" y="8" width="${width - 4}" height="${height - 2}" rx="46" fill="#0d0920" opacity="0.55" filter="url(#drop)"/>
    <g clip-path="url(#edge)"><rect width="${width}" height="${height}" fill="#1c1538"/>
      <g transform="translate(480 0)"><rect x="-200" width="560" height="180" fill="url(#sky)"/>${view.replace('HILLS', rows)}</g>
      <rect x="180" width="520" height="180" fill="url(#shade)"/>
      <path d="M0 0H${width}V70C560 96 260 96 0 70Z" fill="#fff" opacity="0.05"/></g>
    <rect x="2" y="2" width="${width - 4}" height="${height - 4}" rx="44" fill="none" stroke="url(#rim)" stroke-width="4"/>
    <text x="64" y="117" font-family="Pretendard" font-weight="700" font-size="76" letter-spacing="-1" fill="url(#letters)">${text}</text></svg>`;
};

export const buttonDrawings: readonly Drawing[] = buttons.map((button) =>
  createRasterizedDrawing(`images/buttons/start/${button.file}.png`, () => draw(button)),
);
