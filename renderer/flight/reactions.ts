/** Work that follows the stores: each piece runs again when what it looks at has changed, always in the same order. */

export interface Reaction {
  readonly watch: () => readonly unknown[];
  /** A function that it gives back ends what it began: before the next run, and when everything ends. */
  readonly run: () => unknown;
}

interface Store {
  readonly subscribe: (listener: () => void) => () => void;
}

const begin = ({ watch, run }: Reaction) => {
  let seen: readonly unknown[] | null = null;
  let begun: unknown;
  const end = () => {
    if (typeof begun === 'function') begun();
    begun = undefined;
  };
  const follow = () => {
    const known = seen;
    const now = watch();
    if (known && now.every((value, index) => Object.is(value, known[index]))) return;
    seen = now;
    end();
    begun = run();
  };
  return { follow, end };
};

/** Everything runs once at the beginning. Gives the function that ends it. */
export const startReactions = (reactions: readonly Reaction[], stores: readonly Store[]): (() => void) => {
  const pieces = reactions.map(begin);
  let isRunning = false;
  let isDue = false;

  /** What a piece changes is seen by those after it at once, and by those before it in the next round. */
  const follow = () => {
    isDue = true;
    if (isRunning) return;
    isRunning = true;
    while (isDue) {
      isDue = false;
      for (const piece of pieces) {
        try {
          piece.follow();
        } catch (error) {
          // One that fails must not cost the player the flight.
          console.error('[flight]', error);
        }
      }
    }
    isRunning = false;
  };

  const unsubscribe = stores.map((store) => store.subscribe(follow));
  follow();
  return () => {
    for (const end of unsubscribe) end();
    for (const piece of pieces) piece.end();
  };
};
