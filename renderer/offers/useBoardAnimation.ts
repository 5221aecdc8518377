/** Lets the cards of a board appear one after the other, and returns the focus to the card whose details the player has read. */
import { type MouseEvent, useLayoutEffect, useRef } from 'react';

/** For this time after the board has opened, its cards appear with an animation. Later cards appear at once. */
const COMING_IN_MS = 3000;

export const useBoardAnimation = (isActive: boolean) => {
  const list = useRef<HTMLDivElement>(null);
  const opened = useRef<HTMLElement>(null);
  useLayoutEffect(() => {
    const board = list.current;
    if (!isActive || !board) return;
    // If the list is scrolled down, the first visible card appears first.
    const { top } = board.getBoundingClientRect();
    const cards = [...board.querySelectorAll('li')];
    const first = cards.findIndex((card) => card.getBoundingClientRect().bottom > top);
    board.style.setProperty('--first', String(Math.max(0, first)));
    board.classList.add('coming-in');
    const end = () => board.classList.remove('coming-in');
    const timer = setTimeout(end, COMING_IN_MS);
    // After reading the details of a card, the player finds the focus on that card again.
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
