import { type RefObject, useEffect, useRef } from 'react';

/** Whether the screen that asked is still there when the answer comes. */
export const useIsOpen = (): Readonly<RefObject<boolean>> => {
  const isOpen = useRef(true);
  useEffect(() => {
    isOpen.current = true;
    return () => {
      isOpen.current = false;
    };
  }, []);
  return isOpen;
};
