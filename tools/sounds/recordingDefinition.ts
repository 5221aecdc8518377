import type { MeasuredPartOfSound } from './studio/master.ts';
import type { Stereo } from './studio/signal.ts';

export interface Recording {
  /** The path of the file in `renderer/`, as the page asks for it. */
  readonly path: string;
  readonly loudness: readonly [MeasuredPartOfSound, number];
  /** The encoder's setting: 0 makes the best and largest file, 9 the smallest. */
  readonly thrift: number;
  readonly make: () => Stereo;
}
