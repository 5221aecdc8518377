import { type ComponentType, lazy, type ReactNode, Suspense, useState } from 'react';

interface Source<Props> {
  /** The component itself. Absent until its code is loaded. */
  built?: ComponentType<Props>;
  readonly load: () => Promise<{ readonly default: ComponentType<Props> }>;
  readonly waiting: () => ReactNode;
}

interface LazyProps<Props> {
  readonly source: Source<Props>;
  readonly given: Props;
}

const Lazy = <Props extends object>({ source, given }: LazyProps<Props>) => {
  // `lazy` never tries again after a failure, so each attempt needs a new lazy component. It is created outside `Suspense`,
  // because components inside lose their state while they wait.
  const [Built] = useState(() => source.built ?? lazy(source.load));
  return (
    <Suspense fallback={source.waiting()}>
      <Built {...given} />
    </Suspense>
  );
};

export type LazyComponent<Props> = ComponentType<Props> & {
  /**
   * Loads the code ahead of time, so that the component shows at once. Otherwise its place stays empty for a third of a second.
   */
  readonly load: () => Promise<unknown>;
};

/** Returns a component whose code is loaded when it is first shown. After a failure, it is loaded again the next time. */
export const createLazyComponent = <Props extends object>(
  load: Source<Props>['load'],
  waiting: () => ReactNode = () => null,
): LazyComponent<Props> => {
  const source: Source<Props> = {
    load: async () => {
      const module = await load();
      source.built = module.default;
      return module;
    },
    waiting,
  };
  const show = (props: Props) => <Lazy source={source} given={props} />;
  return Object.assign(show, { load: source.load });
};
