import { Component, type ReactNode } from 'react';

interface Props {
  /** The first screen stands. */
  readonly committed: () => boolean;
  readonly onError: (error: unknown) => void;
  readonly children: ReactNode;
}

/** An error before the first screen goes to the start-up overlay, which can load the page again. */
export class StartupBoundary extends Component<Props, { readonly hasFailed: boolean }> {
  override readonly state = { hasFailed: false };

  static getDerivedStateFromError() {
    return { hasFailed: true };
  }

  override componentDidCatch(error: unknown) {
    if (this.props.committed()) throw error;
    this.props.onError(error);
  }

  override render() {
    return this.state.hasFailed ? null : this.props.children;
  }
}
