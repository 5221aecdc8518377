/** Plays a piece as people do: never quite on the beat, each from a place of their own, and all in one room. */
import { highPass } from '../studio/filters.ts';
import { balanceFrequencies, evenLoudness, measureLoudness, saturateLikeTape } from '../studio/master.ts';
import { addEcho } from '../studio/room.ts';
import {
  bellCurveRandom,
  changeBothChannels,
  createRandomNumberSource,
  createSilence,
  fadeEnds,
  mixInSamples,
  mixInSound,
  type Stereo,
  sampleRate,
} from '../studio/signal.ts';
import { arrangePieceIntoScore, type Piece, type Score } from './piece.ts';

const lead = 0.08;

/**
 * Returns a function that turns a position in eighth notes into seconds. The bars differ a little in length, and the last ones
 * slow down.
 */
const clockOf = ({ tempo, swing, loops }: Piece, { bar, length }: Score): ((at: number) => number) => {
  const bars = Math.ceil(length / bar);
  const starts = [lead];
  for (let index = 0; index < bars + 2; index++) {
    const slower = loops ? 1 : index >= bars - 1 ? 1.22 : index === bars - 2 ? 1.1 : index === bars - 3 ? 1.03 : 1;
    const breath = loops ? 1 : 1 + 0.006 * Math.sin(index * 0.8);
    starts.push((starts[index] ?? 0) + (30 / tempo) * bar * slower * breath);
  }
  return (at) => {
    const index = Math.min(bars + 1, Math.floor(at / bar));
    const within = at - index * bar;
    const quarter = Math.floor(within / 2);
    const share = within / 2 - quarter;
    const swung = share < 0.5 ? share * 2 * swing : swing + (share - 0.5) * 2 * (1 - swing);
    const [from = 0, to = 0] = [starts[index], starts[index + 1]];
    return from + ((quarter + swung) / (bar / 2)) * (to - from);
  };
};

/** Lets the sound wander between left and right, as that of an electric piano does. */
export const swayBetweenSides = (sound: Stereo): void => {
  for (const [samples, side] of [
    [sound.left, 1],
    [sound.right, -1],
  ] as const)
    for (let i = 0; i < samples.length; i++)
      samples[i] = (samples[i] ?? 0) * (0.88 + 0.12 * side * Math.sin((2 * Math.PI * 3.1 * i) / sampleRate));
};

export const createSoundOfPiece = (piece: Piece): Stereo => {
  const score = arrangePieceIntoScore(piece);
  const timeOf = clockOf(piece, score);
  const end = timeOf(score.length) - lead;
  // How long the last note can ring, in seconds.
  const ringing = piece.loops ? 2.6 : 5;
  const [dry, send] = [createSilence(end + ringing), createSilence(end + ringing)];
  for (const [name, player] of Object.entries(piece.band)) {
    const chance = createRandomNumberSource(name.length * 31 + piece.tempo);
    const bus = createSilence(end + ringing);
    let [lastAt, order] = [-1, 0];
    for (const { by = player.by, at, length, pitch, strength } of score.events.filter((event) => event.player === name)) {
      order = at === lastAt ? order + 1 : 0;
      lastAt = at;
      const begins = timeOf(at);
      const isLast = at + length >= score.length - 0.1;
      const seconds = Math.max(0.08, timeOf(at + length) - begins + (isLast ? 2.5 : 0));
      const nudge = (player.late ?? 0) + order * (player.rolls ?? 0.008) * (isLast ? 4 : 1) + bellCurveRandom(chance) * 0.005;
      const note = by(
        { pitch, seconds, strength: Math.min(1, Math.max(0.05, strength + bellCurveRandom(chance) * 0.035)) },
        chance,
      );
      // Low notes sound farther to the left, and high notes farther to the right. Only the bass and the drums stay in one place.
      const place = player.place + (pitch > 0 && name !== 'bass' ? (pitch - 66) * 0.008 : 0);
      mixInSamples(bus, note, Math.max(0, begins + nudge), 1, Math.max(-1, Math.min(1, place)));
    }
    player.effect?.(bus);
    if (name !== 'bass' && name !== 'drums') changeBothChannels(bus, highPass(95));
    // Brings each musician to the loudness that the piece asks for, however loud the instrument is.
    const gain = 10 ** ((-20 + player.level - measureLoudness(bus).whole) / 20);
    mixInSound(dry, bus, gain);
    mixInSound(send, bus, gain * player.wet);
  }
  addEcho(send, piece.room, dry);
  return fadeEnds(
    changeBothChannels(saturateLikeTape(evenLoudness(balanceFrequencies(dry), 0.45), 0.9), highPass(32)),
    0.01,
    piece.loops ? 1 : 2.5,
  );
};
