import { useLayoutEffect, useRef, useState } from 'react';
import { dollars } from '../../texts/amounts.ts';
import { t } from '../../texts/texts.ts';
import type { ChartPoint } from './balanceSeries.ts';
import { createSmoothPath, findAxisTicks } from './chartLine.ts';

const HEIGHT = 160;
/** The least width of the axis at the left, in pixels. */
const AXIS = 56;
/** The width of the axis's widest character, in pixels. */
const DIGIT = 7;
const TOP = 10;
const BOTTOM = 22;
/** The width of a date below the chart and the space beside it, in pixels. */
const LABEL = 56;

/** Returns a function that writes values in thousands, or in millions if one of `values` reaches a billion. */
const shortener = (values: readonly number[]): ((value: number) => string) => {
  const [unit, sign] = values.some((value) => Math.abs(value) >= 1e9) ? [1e6, 'M'] : [1e3, 'k'];
  return (value) => `${dollars(Math.round(value / unit))}${sign}`;
};

/** Draws the balance as a line over days or weeks, and shows the value of the point under the pointer. */
export const BalanceChart = ({ points }: { readonly points: readonly ChartPoint[] }) => {
  const frame = useRef<HTMLDivElement>(null);
  const [width, setWidth] = useState(0);
  const [pointed, setPointed] = useState<number | null>(null);
  useLayoutEffect(() => {
    const element = frame.current;
    if (!element) return;
    const sizes = new ResizeObserver(() => setWidth(element.clientWidth));
    sizes.observe(element);
    return () => sizes.disconnect();
  }, []);

  const ticks = findAxisTicks(points.map(({ balance }) => balance));
  const [lowest = 0, highest = 1] = [ticks[0], ticks.at(-1)];
  const short = shortener(ticks);
  const axis = Math.max(AXIS, 8 + DIGIT * Math.max(...ticks.map((tick) => short(tick).length)));
  const inner = Math.max(0, width - axis - 16);
  const x = (index: number) => axis + (points.length > 1 ? (index / (points.length - 1)) * inner : inner / 2);
  const y = (value: number) => TOP + ((highest - value) / (highest - lowest)) * (HEIGHT - TOP - BOTTOM);
  const every = Math.max(1, Math.ceil((points.length * LABEL) / Math.max(LABEL, inner)));
  const shown = pointed === null ? undefined : points[pointed];

  return (
    <div
      ref={frame}
      className="balance-chart"
      onPointerLeave={() => setPointed(null)}
      onPointerMove={({ clientX, currentTarget }) => {
        const { left, width: drawn } = currentTarget.getBoundingClientRect();
        const place = ((clientX - left) / drawn) * width;
        const index = Math.round(((place - axis) / Math.max(1, inner)) * (points.length - 1));
        setPointed(Math.min(points.length - 1, Math.max(0, index)));
      }}
    >
      <svg width={width} height={HEIGHT} role="img" aria-label={t('cp_chart_tooltip')}>
        {ticks.map((tick) => (
          <g key={tick}>
            <line className={tick === 0 ? 'zero' : ''} x1={axis} x2={axis + inner} y1={y(tick)} y2={y(tick)} />
            <text x={axis - 8} y={y(tick) + 4} textAnchor="end">
              {short(tick)}
            </text>
          </g>
        ))}
        {points.map(({ label }, index) =>
          index % every === 0 ? (
            // biome-ignore lint/suspicious/noArrayIndexKey: days in different years can have the same label
            <text key={index} x={x(index)} y={HEIGHT - 4} textAnchor="middle">
              {label}
            </text>
          ) : null,
        )}
        {/* Doesn't draw the line before the frame's width is known, because all points would be at the same position. */}
        {inner > 0 && <path d={createSmoothPath(points.map(({ balance }, index) => [x(index), y(balance)]))} />}
        {points.length === 1 && points[0] && <circle cx={x(0)} cy={y(points[0].balance)} r="3" />}
        {shown && pointed !== null && <circle cx={x(pointed)} cy={y(shown.balance)} r="4" />}
      </svg>
      {shown && pointed !== null && (
        <p style={{ left: x(pointed), top: y(shown.balance) }} className={x(pointed) > width / 2 ? 'before' : ''}>
          <small>{shown.label}</small>
          {t('cp_chart_tooltip')} <b>{dollars(shown.balance)}</b>
        </p>
      )}
    </div>
  );
};
