/** Computes the line and the axis of the balance chart. */

type Point = readonly [x: number, y: number];

/** Returns the SVG path of a smooth line. Between two neighbouring points, the line stays between their values. */
export const createSmoothPath = (points: readonly Point[]): string => {
  const [first, ...rest] = points;
  if (!first) return '';
  const slopes = rest.map(([x, y], index) => {
    const [beforeX, beforeY] = points[index] ?? first;
    return (y - beforeY) / (x - beforeX);
  });
  const tangent = (index: number): number => {
    const before = slopes[index - 1];
    const after = slopes[index];
    if (before === undefined || after === undefined) return before ?? after ?? 0;
    // The line is level at a peak or a valley. Elsewhere, its slope is the harmonic mean of the slopes before and after the
    // point, so that the line never rises or falls beyond the next point.
    return before * after <= 0 ? 0 : (2 * before * after) / (before + after);
  };
  const curves = rest.map(([x, y], index) => {
    const [fromX, fromY] = points[index] ?? first;
    const third = (x - fromX) / 3;
    const leaving = `${fromX + third} ${fromY + tangent(index) * third}`;
    return `C${leaving} ${x - third} ${y - tangent(index + 1) * third} ${x} ${y}`;
  });
  return `M${first[0]} ${first[1]}${curves.join('')}`;
};

const STEPS = 4;

/** Returns the values at which the axis is marked: round numbers, lowest first. Their range includes 0 and all `values`. */
export const findAxisTicks = (values: readonly number[]): readonly number[] => {
  const lowest = Math.min(0, ...values);
  const highest = Math.max(0, ...values);
  const rough = (highest - lowest) / STEPS || 250;
  const power = 10 ** Math.floor(Math.log10(rough));
  const step = ([1, 2, 2.5, 5].find((factor) => factor * power >= rough) ?? 10) * power;
  const from = Math.floor(lowest / step);
  const count = Math.max(1, Math.ceil(highest / step) - from);
  return Array.from({ length: count + 1 }, (_, index) => (from + index) * step);
};
