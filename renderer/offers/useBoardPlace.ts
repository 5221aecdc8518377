/** For a board of cards that goes out of sight while the player reads the details of one. */
import { type MouseEvent, useLayoutEffect, useRef } from 'react';

/** Cards that are drawn later, or find another place, are simply there. */
const COMING_IN_MS = 3000;

export const useBoardPlace = (isActive: boolean) => {
  const list = useRef<HTMLDivElement>(null);
  const opened = useRef<HTMLElement>(null);
  useLayoutEffect(() => {
    const board = list.current;
    if (!isActive || !board) return;
    // Of a list that is scrolled down, the cards in sight come in first.
    const { top } = board.getBoundingClientRect();
    const cards = [...board.querySelectorAll('li')];
    const first = cards.findIndex((card) => card.getBoundingClientRect().bottom > top);
    board.style.setProperty('--first', String(Math.max(0, first)));
    board.classList.add('coming-in');
    const end = () => board.classList.remove('coming-in');
    const timer = setTimeout(end, COMING_IN_MS);
    // Back from the details the player goes on where he was.
    opened.current?.focus({ preventScroll: true });
    opened.current = null;
    return () => {
      clearTimeout(timer);
      end();
    };
  }, [isActive]);
  const onClickCapture = ({ target }: MouseEvent) => {
    opened.current = (target as Element).closest('button');
  };
  return { ref: list, onClickCapture };
};
