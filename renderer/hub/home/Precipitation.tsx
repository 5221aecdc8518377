import { type CSSProperties, useState } from 'react';
import './precipitation.css';

const between = (least: number, most: number): number => least + Math.random() * (most - least);

const drops = (count: number, draw: () => CSSProperties) => Array.from({ length: count }, (_, id) => ({ id, style: draw() }));

const drawStreak = (): CSSProperties => ({
  left: `${between(0, 100)}%`,
  animationDelay: `${between(0, 1.2)}s`,
  animationDuration: `${between(0.5, 1)}s`,
  opacity: between(0.4, 0.9),
});

const drawFlake = (): CSSProperties => ({
  left: `${between(0, 100)}%`,
  animationDelay: `${between(0, 4)}s`,
  animationDuration: `${between(3, 7)}s`,
  fontSize: between(8, 18),
  opacity: between(0.5, 1),
});

/** Mounted while it rains. */
export const Rain = () => {
  const [streaks] = useState(() => drops(80, drawStreak));
  return (
    <div className="rain" aria-hidden="true">
      {streaks.map(({ id, style }) => (
        <i key={id} style={style} />
      ))}
    </div>
  );
};

export const Snow = () => {
  const [flakes] = useState(() => drops(60, drawFlake));
  return (
    <div className="snow" aria-hidden="true">
      {flakes.map(({ id, style }) => (
        <i key={id} style={style}>
          ❄
        </i>
      ))}
    </div>
  );
};
