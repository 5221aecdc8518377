import { useState } from 'react';

/** `listed` is the record with this id. One that leaves its list while the player reads it stays as the list last had it. */
export const useLastKnown = <Row extends object>(id: string | number | null, listed: Row | undefined): Row | null => {
  const [known, setKnown] = useState({ id, listed });
  const isSame = known.id === id;
  if (!isSame || (listed && listed !== known.listed)) setKnown({ id, listed });
  return listed ?? (isSame ? known.listed : undefined) ?? null;
};
