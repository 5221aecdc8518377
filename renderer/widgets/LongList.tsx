import { type ReactNode, useEffect, useMemo, useState } from 'react';

/** Fills the highest window, and is drawn within a frame. */
const STEP = 20;

interface Props<Row> {
  readonly rows: readonly Row[];
  /** The number of rows that each frame adds. Ten large cards fill a window of 2560 by 1440 pixels. */
  readonly step?: number;
  readonly children: (row: Row) => ReactNode;
}

/** Rows of any number: first those that can be seen are drawn, then more with each frame. */
export const LongList = <Row,>({ rows, step = STEP, children: draw }: Props<Row>): ReactNode => {
  const [count, setCount] = useState(step);
  const isWhole = count >= rows.length;
  // Not as one deferred rendering: whatever else changes meanwhile, such as a flight's figures, would begin it anew.
  useEffect(() => {
    if (isWhole) return;
    const frame = requestAnimationFrame(() => setCount(count + step));
    return () => cancelAnimationFrame(frame);
  }, [isWhole, count, step]);
  // What an earlier frame has drawn stays the same element: React then leaves it alone.
  // biome-ignore lint/correctness/useExhaustiveDependencies: other rows, or another way to draw them, are drawn anew
  const drawn = useMemo((): ReactNode[] => [], [rows, draw]);
  drawn.push(...rows.slice(drawn.length, count).map(draw));
  return [...drawn];
};
