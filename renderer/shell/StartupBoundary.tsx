import { Component, type ReactNode } from 'react';
import { FailureMessage, recordFailure } from '../widgets/ErrorBoundary.tsx';

interface Props {
  /** Whether the first screen has been drawn. */
  readonly committed: () => boolean;
  readonly onError: (error: unknown) => void;
  readonly children: ReactNode;
}

/**
 * Catches errors that occur while the interface is drawn. Until the first screen is there, the start-up overlay gets the error,
 * and can load the page again. Later, this boundary shows the error itself.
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
    return this.props.committed() && <FailureMessage as="screen" onRetry={() => void window.appAPI.reload()} />;
  }
}
