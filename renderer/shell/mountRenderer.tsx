/** Mounts the whole interface. This file is loaded after the start-up overlay has been drawn. */
import 'pretendard/dist/web/variable/pretendardvariable-dynamic-subset.css';
import '../widgets/theme.css';
import '../widgets/dialog.css';
import '../widgets/controls.css';
import { useLayoutEffect } from 'react';
import { createRoot, type Root } from 'react-dom/client';
import { initAnimationPause } from '../widgets/animationPause.ts';
import { ErrorBoundary } from '../widgets/ErrorBoundary.tsx';
import { App } from './App.tsx';
import { initKeysAndMouse } from './globalKeyAndMouseHandlers.ts';
import { initDocumentLang, initTheme } from './pageThemeAndLanguage.ts';
import { StartupBoundary } from './StartupBoundary.tsx';
import { ServerMaintenanceNotice } from './serverShutdown/ShutdownNotice.tsx';

const StartupReady = ({ onReady }: { readonly onReady: () => void }) => {
  useLayoutEffect(onReady, [onReady]);
  return null;
};

export const mountRenderer = (onReady: () => void, onError: (error: unknown) => void): (() => void) => {
  const stops = [initTheme(), initDocumentLang(), initAnimationPause(), initKeysAndMouse()];
  let root: Root | undefined;
  const unmount = () => {
    try {
      root?.unmount();
    } finally {
      root = undefined;
      for (const stop of stops.splice(0)) stop();
    }
  };
  try {
    const element = document.getElementById('root');
    if (!element) throw new Error('ROOT_MISSING');
    root = createRoot(element);
    let isCommitted = false;
    const ready = () => {
      if (isCommitted) return;
      isCommitted = true;
      onReady();
      // The other fonts are loaded only now, because their list is long, and the first screen can be drawn without them.
      import('../fonts/fonts.css').catch((error: unknown) => console.error('[Fonts] Load failed:', error));
    };
    root.render(
      <StartupBoundary committed={() => isCommitted} onError={onError}>
        <App />
        <ErrorBoundary name="server-maintenance" as="dialog">
          <ServerMaintenanceNotice />
        </ErrorBoundary>
        <StartupReady onReady={ready} />
      </StartupBoundary>,
    );
    return unmount;
  } catch (error) {
    unmount();
    throw error;
  }
};
