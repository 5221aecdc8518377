import { type RefObject, useEffect, useRef } from 'react';

/** Tells whether the component is still shown. To be checked after waiting for an answer. */
export const useIsMounted = (): Readonly<RefObject<boolean>> => {
  const isMounted = useRef(true);
  useEffect(() => {
    isMounted.current = true;
    return () => {
      isMounted.current = false;
    };
  }, []);
  return isMounted;
};
