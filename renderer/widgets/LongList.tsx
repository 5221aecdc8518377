import { type ReactNode, useEffect, useMemo, useState } from 'react';

/** This many rows fill even the highest window, and can still be drawn within one frame. */
const STEP = 20;

interface Props<Row> {
  readonly rows: readonly Row[];
  /** The number of rows that each frame adds. For large cards, 10 are enough to fill a window of 2560 by 1440 pixels. */
  readonly step?: number;
  readonly children: (row: Row) => ReactNode;
}

/** Draws a list of any length: first the rows that can be seen, then more with each frame. */
export const LongList = <Row,>({ rows, step = STEP, children: draw }: Props<Row>): ReactNode => {
  const [count, setCount] = useState(step);
  const isWhole = count >= rows.length;
  // React's deferred rendering isn't used: it would start over whenever something else on the page changes, such as a flight's
  // figures.
  useEffect(() => {
    if (isWhole) return;
    const frame = requestAnimationFrame(() => setCount(count + step));
    return () => cancelAnimationFrame(frame);
  }, [isWhole, count, step]);
  // The rows of earlier frames stay the same elements, so React doesn't draw them again.
  // biome-ignore lint/correctness/useExhaustiveDependencies: the list must be drawn again when `rows` or `draw` changes
  const drawn = useMemo((): ReactNode[] => [], [rows, draw]);
  drawn.push(...rows.slice(drawn.length, count).map(draw));
  return [...drawn];
};
