import { type CSSProperties, type ReactNode, useEffect, useRef, useState } from 'react';
import { combineCleanups } from '../combineCleanups.ts';
import { moveForever } from '../widgets/animationPause.ts';
import { wantsLessMotion } from '../widgets/lessMotion.ts';
import './precipitation.css';

interface Drop {
  readonly style: CSSProperties;
  /** The time until the drop begins to fall. In milliseconds, like `duration`. */
  readonly delay: number;
  readonly duration: number;
}

const between = (least: number, most: number): number => least + Math.random() * (most - least);

const fall = [
  { transform: 'translateY(-80px) rotate(12deg)' },
  { transform: 'translate(-21vh, 100vh) rotate(12deg)' },
] satisfies Keyframe[];

const drift = [
  { transform: 'translateY(-24px)' },
  { transform: 'translate(18px, 25vh) rotate(0.25turn)' },
  { transform: 'translate(-6px, 50vh) rotate(0.5turn)' },
  { transform: 'translate(16px, 75vh) rotate(0.75turn)' },
  { transform: 'translateY(100vh) rotate(1turn)' },
] satisfies Keyframe[];

const drawStreak = (): Drop => ({
  style: { left: `${between(0, 100)}%`, opacity: between(0.4, 0.9) },
  delay: between(0, 1200),
  duration: between(500, 1000),
});

const drawFlake = (): Drop => ({
  style: { left: `${between(0, 100)}%`, fontSize: between(8, 18), opacity: between(0.5, 1) },
  delay: between(0, 4000),
  duration: between(3000, 7000),
});

interface Props {
  readonly className: string;
  readonly count: number;
  readonly draw: () => Drop;
  readonly way: Keyframe[];
  readonly children?: ReactNode;
}

const Precipitation = ({ className, count, draw, way, children }: Props) => {
  const place = useRef<HTMLDivElement>(null);
  const [drops] = useState(() => Array.from({ length: count }, (_, id) => ({ id, ...draw() })));
  useEffect(() => {
    const elements = place.current?.children;
    if (!elements || wantsLessMotion()) return;
    const ends = drops.flatMap(({ delay, duration }, index) => {
      const element = elements[index];
      return element ? [moveForever(element, way, { delay, duration, fill: 'backwards' })] : [];
    });
    return combineCleanups(ends);
  }, [drops, way]);
  return (
    <div ref={place} className={className} aria-hidden="true">
      {drops.map(({ id, style }) => (
        <i key={id} style={style}>
          {children}
        </i>
      ))}
    </div>
  );
};

export const Rain = () => <Precipitation className="rain" count={80} draw={drawStreak} way={fall} />;

export const Snow = () => (
  <Precipitation className="snow" count={60} draw={drawFlake} way={drift}>
    ❄
  </Precipitation>
);
