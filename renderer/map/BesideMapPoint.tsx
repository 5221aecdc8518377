import type { Point } from 'maplibre-gl';
import { type ReactNode, useLayoutEffect, useRef, useState } from 'react';
import { type Gap, placeBoxBesidePoint } from './placeBoxBesidePoint.ts';

interface Props {
  readonly at: Point;
  readonly gap: Gap;
  readonly children: ReactNode;
}

/** Shows its children beside a point of the map. When the map moves, they stay where they are on the screen. */
export const BesideMapPoint = ({ at, gap, children }: Props) => {
  const box = useRef<HTMLDivElement>(null);
  const [place, setPlace] = useState({ left: 0, top: 0 });
  const { right, left } = gap;
  useLayoutEffect(() => {
    const element = box.current;
    const around = element?.offsetParent;
    if (!element || !around) return;
    const measure = () => {
      const size = { width: element.offsetWidth, height: element.offsetHeight };
      // The children must not cover the map's footer, which holds the legend.
      const foot = around.querySelector<HTMLElement>(':scope > footer');
      setPlace(
        placeBoxBesidePoint(
          at,
          size,
          { width: around.clientWidth, height: foot?.offsetTop ?? around.clientHeight },
          { right, left },
        ),
      );
    };
    measure();
    const resize = new ResizeObserver(measure);
    resize.observe(element);
    resize.observe(around);
    return () => resize.disconnect();
  }, [at, right, left]);
  return (
    <div ref={box} className="beside" style={place}>
      {children}
    </div>
  );
};
