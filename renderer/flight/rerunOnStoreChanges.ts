/**
 * Runs functions, called reactions, again whenever a value that they watch in the stores has changed. The reactions always run in
 * the same order.
 */

export interface StoreChangeReaction {
  readonly watch: () => readonly unknown[];
  /** Can return a cleanup function, which is called before the next run, and when all reactions are ended. */
  readonly run: () => unknown;
}

interface Store {
  readonly subscribe: (listener: () => void) => () => void;
}

const begin = ({ watch, run }: StoreChangeReaction) => {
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

/** Runs every reaction once, and again whenever what it watches has changed. Returns the function that ends them all. */
export const rerunOnStoreChanges = (reactions: readonly StoreChangeReaction[], stores: readonly Store[]): (() => void) => {
  const pieces = reactions.map(begin);
  let isRunning = false;
  let isDue = false;

  /**
   * Runs all reactions whose values have changed. If a reaction changes a store, the reactions after it see this at once, and
   * those before it in the next round.
   */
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
          // If a reaction fails, the others must go on. Otherwise the player would lose the flight.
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
