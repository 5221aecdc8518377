import { Component, type ComponentType, type CSSProperties, type ReactNode } from 'react';
import { t } from '../texts/texts.ts';
import { Dialog } from './Dialog.tsx';

interface Place {
  /** What the player sees in place of the part that failed. */
  readonly as: 'screen' | 'panel' | 'dialog';
  /** Of a panel's place. */
  readonly style?: CSSProperties | undefined;
}

interface Props extends Place {
  /** Names the part in the diagnostic log: letters, digits, "-" and ".". */
  readonly name: string;
  /** Takes away what failed, where a store holds it. Otherwise the part stays closed until the next start. */
  readonly onLeave?: (() => void) | undefined;
  readonly children: ReactNode;
}

type Progress = 'drawn' | 'failed' | 'left';

/** What is drawn inside fails for itself: everything around it goes on, and the player can try again. */
export class Boundary extends Component<Props, { readonly progress: Progress }> {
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
      // The next of its kind may be sound.
      this.setState({ progress: 'drawn' });
    };
    return <Failure as={as} style={style} onRetry={() => this.setState({ progress: 'drawn' })} onLeave={leave} />;
  }
}

/** A thrown value may be anything. The main process decides what of it may be told. */
export const recordFailure = (part: string, error: unknown): void => {
  const { name, code, stack } = error instanceof Error ? (error as NodeJS.ErrnoException) : {};
  window.diagnosticsAPI.recordFailure(part, { name, code, stack });
};

interface FailureProps extends Place {
  readonly onRetry: () => void;
  readonly onLeave?: () => void;
}

export const Failure = ({ as, style, onRetry, onLeave }: FailureProps) => {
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

interface ApartProps<Given> extends Pick<Place, 'as'> {
  /** What they are parts of: the first word of their names. */
  readonly of: string;
  readonly parts: Readonly<Record<string, ComponentType<Given>>>;
  /** To each of them. */
  readonly given: Given;
  /** The parts are named for their areas in the grid around them. */
  readonly isGrid?: boolean;
}

/** Each part in a boundary of its own. */
export const Apart = <Given extends object>({ of, parts, as, given, isGrid = false }: ApartProps<Given>) =>
  Object.entries(parts).map(([name, Part]) => (
    <Boundary key={name} name={`${of}-${name}`} as={as} style={isGrid ? { gridArea: name } : undefined}>
      <Part {...given} />
    </Boundary>
  ));
