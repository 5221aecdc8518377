/** For a board of cards that goes out of sight while the player reads the details of one. */
import { type MouseEvent, useLayoutEffect, useRef } from 'react';

export const useBoardPlace = (isActive: boolean) => {
  const list = useRef<HTMLDivElement>(null);
  const opened = useRef<HTMLElement>(null);
  useLayoutEffect(() => {
    if (!isActive || !list.current) return;
    // Of a list that is scrolled down, the cards in sight come in first.
    const { top } = list.current.getBoundingClientRect();
    const cards = [...list.current.querySelectorAll('li')];
    const first = cards.findIndex((card) => card.getBoundingClientRect().bottom > top);
    list.current.style.setProperty('--first', String(Math.max(0, first)));
    // Back from the details the player goes on where he was.
    opened.current?.focus({ preventScroll: true });
    opened.current = null;
  }, [isActive]);
  const onClickCapture = ({ target }: MouseEvent) => {
    opened.current = (target as Element).closest('button');
  };
  return { ref: list, onClickCapture };
};
