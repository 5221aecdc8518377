import { type RefObject, useEffect, useRef } from 'react';

/** Tells whether the component is still shown. To be checked after waiting for an answer. */
export const useIsMounted = (): Readonly<RefObject<boolean>> => {
  const isOpen = useRef(true);
  useEffect(() => {
    isOpen.current = true;
    return () => {
      isOpen.current = false;
    };
  }, []);
  return isOpen;
};
