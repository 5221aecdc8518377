import { useEffect, useState } from 'react';

/** Fills the highest window, and is drawn within a frame. */
const STEP = 20;

/**
 * The rows that a list draws: first those that can be seen, then more with each frame. Belongs into the component that
 * mounts with the list; its rows had better be memos.
 */
export const useLongList = <Row>(rows: readonly Row[]): readonly Row[] => {
  const [count, setCount] = useState(STEP);
  const isWhole = count >= rows.length;
  // Not as one deferred rendering: whatever else changes meanwhile, such as a flight's figures, would begin it anew.
  useEffect(() => {
    if (isWhole) return;
    const frame = requestAnimationFrame(() => setCount(count + STEP));
    return () => cancelAnimationFrame(frame);
  }, [isWhole, count]);
  return isWhole ? rows : rows.slice(0, count);
};
