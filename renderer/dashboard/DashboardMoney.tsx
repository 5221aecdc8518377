import { useLayoutEffect, useRef } from 'react';
import { formatNumber } from '../texts/amounts.ts';
import { compactAmount } from './dashboardFigures.ts';

/** Shows an amount of money. If the amount is too long, its text shrinks until it fits, and is never cut off. */
export const DashboardMoney = ({ amount }: { readonly amount: number }) => {
  const box = useRef<HTMLSpanElement>(null);
  const text = useRef<HTMLElement>(null);
  const sign = amount > 0 ? '+$' : '$';
  const full = sign + formatNumber(amount);

  useLayoutEffect(() => {
    const fit = () => {
      const [room, width] = [box.current?.clientWidth ?? 0, text.current?.offsetWidth ?? 0];
      if (text.current) text.current.style.scale = room > 0 && width > 0 ? String(Math.min(1, room / width)) : '';
    };
    // The observer also reports the first size, so `fit` needs no call of its own.
    const observer = new ResizeObserver(fit);
    for (const { current } of [box, text]) if (current) observer.observe(current);
    return () => observer.disconnect();
  }, []);

  return (
    <span ref={box} className="dashboard-money" role="img" title={full} aria-label={full}>
      <b ref={text}>{sign + compactAmount(amount)}</b>
    </span>
  );
};
