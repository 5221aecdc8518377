import type { Stereo } from './studio/signal.ts';

export interface Recording {
  /** Below `renderer/`, just as the page asks for it. */
  readonly path: string;
  /** LUFS of the whole piece, or of its loudest 0.4 s. */
  readonly loudness: readonly ['whole' | 'loudest', number];
  /** Of the encoder: 0 is best and largest, 9 smallest. */
  readonly thrift: number;
  readonly make: () => Stereo;
}
