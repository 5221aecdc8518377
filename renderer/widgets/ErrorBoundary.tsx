import { Component, type ComponentType, type CSSProperties, type ReactNode } from 'react';
import { t } from '../texts/texts.ts';
import { Dialog } from './Dialog.tsx';

interface Place {
  /** The form of the error message that appears if this part of the page fails. */
  readonly as: 'screen' | 'panel' | 'dialog';
  /** The style of the error message's panel, such as its area in a CSS grid. */
  readonly style?: CSSProperties | undefined;
}

interface Props extends Place {
  /** The name by which the diagnostic log calls this part of the page. It can contain letters, digits, "-" and ".". */
  readonly name: string;
  /**
   * Called when the player closes the error message, so that the caller can close the failed part. Without this function, the
   * part stays hidden until the `ErrorBoundary` is mounted again.
   */
  readonly onLeave?: (() => void) | undefined;
  readonly children: ReactNode;
}

type Progress = 'drawn' | 'failed' | 'left';

/** Catches errors that are thrown while its children render. An error message replaces them, and the rest of the page goes on. */
export class ErrorBoundary extends Component<Props, { readonly progress: Progress }> {
  override readonly state = { progress: 'drawn' as Progress };

  static getDerivedStateFromError() {
    return { progress: 'failed' };
  }

  override componentDidCatch(error: unknown) {
    recordFailure(this.props.name, error);
  }

  override render() {
    const { as, style, onLeave, children } = this.props;
    if (this.state.progress === 'drawn') return children;
    if (this.state.progress === 'left') return null;
    const leave = () => {
      this.setState({ progress: 'left' });
      if (!onLeave) return;
      onLeave();
      // `onLeave` might have put something else in the place of the failed part, so the children are rendered again.
      this.setState({ progress: 'drawn' });
    };
    return <FailureMessage as={as} style={style} onRetry={() => this.setState({ progress: 'drawn' })} onLeave={leave} />;
  }
}

/** Sends an error to the diagnostic log. The main process decides which of its details are written there. */
export const recordFailure = (part: string, error: unknown): void => {
  const { name, code, stack } = error instanceof Error ? (error as Error & { readonly code?: unknown }) : {};
  window.diagnosticsAPI.recordFailure(part, { name, code, stack });
};

interface FailureProps extends Place {
  readonly onRetry: () => void;
  readonly onLeave?: () => void;
}

export const FailureMessage = ({ as, style, onRetry, onLeave }: FailureProps) => {
  const retry = (
    <button type="button" className="quiet" onClick={onRetry}>
      {t('app_part_retry')}
    </button>
  );
  if (as !== 'dialog') {
    return (
      <section className={`failed-${as} panel`} style={style} role="alert">
        <p>{t('app_part_failed')}</p>
        {retry}
      </section>
    );
  }
  return (
    <Dialog label={t('app_part_failed')} onDismiss={onLeave}>
      <p>{t('app_part_failed')}</p>
      <footer>
        {retry}
        <button type="button" className="primary" onClick={onLeave}>
          {t('common_close')}
        </button>
      </footer>
    </Dialog>
  );
};

interface PartsProps<Given> extends Pick<Place, 'as'> {
  /** The beginning of each part's name in the diagnostic log. */
  readonly of: string;
  readonly parts: Readonly<Record<string, ComponentType<Given>>>;
  /** The properties that each part gets. */
  readonly given: Given;
  /** Whether each part's name is also its area in the CSS grid around it. */
  readonly isGrid?: boolean;
}

/** Draws each part in an `ErrorBoundary` of its own, so that one can fail without the others. */
export const ErrorIsolatedParts = <Given extends object>({ of, parts, as, given, isGrid = false }: PartsProps<Given>) =>
  Object.entries(parts).map(([name, Part]) => (
    <ErrorBoundary key={name} name={`${of}-${name}`} as={as} style={isGrid ? { gridArea: name } : undefined}>
      <Part {...given} />
    </ErrorBoundary>
  ));
