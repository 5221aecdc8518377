/**
 * Prints the notes of each musician in a piece, bar by bar.
 *
 * `npm run node tools/sounds/music/printMusicalNotes.ts PART_OF_PATH [first bar] [last bar]`
 */
import { pieces } from './musicRecordings.ts';
import { arrangePieceIntoScore } from './piece.ts';

const names = ['C', 'Db', 'D', 'Eb', 'E', 'F', 'Gb', 'G', 'Ab', 'A', 'Bb', 'B'];
const nameOf = (pitch: number): string => `${names[((pitch % 12) + 12) % 12]}${Math.floor(pitch / 12) - 1}`;

const [wanted = '', first = '1', last = '999'] = process.argv.slice(2);
for (const piece of pieces.filter(({ path }) => path.includes(wanted.normalize('NFC')))) {
  const { events, harmony, length, bar } = arrangePieceIntoScore(piece);
  console.log(`\n${piece.path}: ${length / bar} bars`);
  for (let index = Number(first) - 1; index < Math.min(Number(last), length / bar); index++) {
    const isHere = ({ at }: { at: number }): boolean => at >= index * bar && at < (index + 1) * bar;
    // Prints the name of each chord as written, but its root as played, because a piece can be moved to another key.
    console.log(
      `${index + 1}  ${harmony
        .filter(isHere)
        .map(({ chord }) => `${chord.name} = ${names[chord.root]}`)
        .join(', ')}`,
    );
    for (const player of Object.keys(piece.band)) {
      const notes = events.filter((event) => event.player === player && event.pitch > 0 && isHere(event));
      if (notes.length > 0)
        console.log(
          `   ${player.padEnd(8)}${notes.map(({ at, length: lasting, pitch }) => `${at - index * bar}:${nameOf(pitch)}*${+lasting.toFixed(1)}`).join(' ')}`,
        );
    }
  }
}
