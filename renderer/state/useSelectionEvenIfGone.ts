import { useState } from 'react';

/**
 * Returns `listed`, the record that the player is reading. If the list no longer holds the record, returns its last known state.
 */
export const useSelectionEvenIfGone = <Row extends object>(id: string | number | null, listed: Row | undefined): Row | null => {
  const [known, setKnown] = useState({ id, listed });
  const isSame = known.id === id;
  if (!isSame || (listed && listed !== known.listed)) setKnown({ id, listed });
  return listed ?? (isSame ? known.listed : undefined) ?? null;
};
