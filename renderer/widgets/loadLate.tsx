import { type ComponentType, lazy, type ReactNode, Suspense, useState } from 'react';

interface Source<Props> {
  /** Absent until the code has come. */
  built?: ComponentType<Props>;
  readonly load: () => Promise<{ readonly default: ComponentType<Props> }>;
  readonly waiting: () => ReactNode;
}

interface LateProps<Props> {
  readonly source: Source<Props>;
  readonly given: Props;
}

const Late = <Props extends object>({ source, given }: LateProps<Props>) => {
  // `lazy` keeps its failure, so each try has one of its own. Above `Suspense`: what waits below it forgets its state.
  const [Built] = useState(() => source.built ?? lazy(source.load));
  return (
    <Suspense fallback={source.waiting()}>
      <Built {...given} />
    </Suspense>
  );
};

export type LateComponent<Props> = ComponentType<Props> & {
  /** Ahead of time: what is there shows at once. Else its place stays empty for a third of a second, however fast it comes. */
  readonly load: () => Promise<unknown>;
};

/** A component whose code comes when it is first shown. What could not be loaded is asked for again when it is shown anew. */
export const loadLate = <Props extends object>(
  load: Source<Props>['load'],
  waiting: () => ReactNode = () => null,
): LateComponent<Props> => {
  const source: Source<Props> = {
    load: async () => {
      const module = await load();
      source.built = module.default;
      return module;
    },
    waiting,
  };
  const show = (props: Props) => <Late source={source} given={props} />;
  return Object.assign(show, { load: source.load });
};
