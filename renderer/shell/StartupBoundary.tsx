import { Component, type ReactNode } from 'react';
import { Failure, recordFailure } from '../widgets/Boundary.tsx';

interface Props {
  /** The first screen stands. */
  readonly committed: () => boolean;
  readonly onError: (error: unknown) => void;
  readonly children: ReactNode;
}

/**
 * An error before the first screen goes to the start-up overlay, which can load the page again. After it nothing stands
 * above this boundary any more, so the player is asked here.
 */
export class StartupBoundary extends Component<Props, { readonly hasFailed: boolean }> {
  override readonly state = { hasFailed: false };

  static getDerivedStateFromError() {
    return { hasFailed: true };
  }

  override componentDidCatch(error: unknown) {
    if (this.props.committed()) recordFailure('window', error);
    else this.props.onError(error);
  }

  override render() {
    if (!this.state.hasFailed) return this.props.children;
    return this.props.committed() && <Failure as="screen" onRetry={() => void window.appAPI.reload()} />;
  }
}
