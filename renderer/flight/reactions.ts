/** Work that follows the stores: each piece runs again when what it looks at has changed, always in the same order. */

export interface Reaction {
  readonly watch: () => readonly unknown[];
  /** What it gives back ends what it began: before the next run, and when everything ends. */
  readonly run: () => (() => void) | undefined | void;
}

interface Store {
  readonly subscribe: (listener: () => void) => () => void;
}

/** Everything runs once at the beginning. Gives the function that ends it. */
export const startReactions = (reactions: readonly Reaction[], stores: readonly Store[]): (() => void) => {
  const pieces = reactions.map((reaction) => ({
    ...reaction,
    seen: null as readonly unknown[] | null,
    end: () => undefined as void,
  }));
  let isRunning = false;
  let isDue = false;

  const runDue = ({ watch, run }: Reaction, piece: (typeof pieces)[number]) => {
    const now = watch();
    const { seen } = piece;
    if (seen && now.every((value, index) => Object.is(value, seen[index]))) return;
    piece.seen = now;
    piece.end();
    piece.end = () => undefined;
    piece.end = run() ?? piece.end;
  };
  /** What a piece changes is seen by those after it at once, and by those before it in the next round. */
  const follow = () => {
    isDue = true;
    if (isRunning) return;
    isRunning = true;
    while (isDue) {
      isDue = false;
      for (const piece of pieces) {
        try {
          runDue(piece, piece);
        } catch (error) {
          // One that fails must not cost the player the flight.
          console.error('[flight]', error);
        }
      }
    }
    isRunning = false;
  };

  const ends = stores.map((store) => store.subscribe(follow));
  follow();
  return () => {
    for (const end of ends) end();
    for (const piece of pieces) piece.end();
  };
};
