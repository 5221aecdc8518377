import type { Measure } from './studio/master.ts';
import type { Stereo } from './studio/signal.ts';

export interface Recording {
  /** Below `renderer/`, just as the page asks for it. */
  readonly path: string;
  readonly loudness: readonly [Measure, number];
  /** Of the encoder: 0 is best and largest, 9 smallest. */
  readonly thrift: number;
  readonly make: () => Stereo;
}
