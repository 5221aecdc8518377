export interface FlownRoute {
  readonly dep: string;
  readonly arr: string;
}

/** Counts how often each route was flown, in either direction. The rarest come first, so that the others are drawn over them. */
export const countFlightsByRoute = (flights: readonly FlownRoute[]) => {
  const routes = new Map<string, { readonly ends: readonly [string, string]; readonly count: number }>();
  for (const { dep, arr } of flights) {
    const ends = dep < arr ? ([dep, arr] as const) : ([arr, dep] as const);
    const key = ends.join(' ');
    if (dep !== arr) routes.set(key, { ends, count: (routes.get(key)?.count ?? 0) + 1 });
  }
  return [...routes.values()].sort((a, b) => a.count - b.count);
};
