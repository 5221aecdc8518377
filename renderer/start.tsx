/** The page's entry: styles first, then the interface. */
import 'pretendard/dist/web/variable/pretendardvariable-dynamic-subset.css';
import './theme.css';
import { StrictMode } from 'react';
import { createRoot } from 'react-dom/client';
import { FirstPage } from './shell/FirstPage.tsx';

const root = document.getElementById('root');
if (!root) throw new Error('ROOT_MISSING');

// There is no mission to save yet: the closing window need not wait for one.
window.appAPI.onMissionCheckpointRequested(() => undefined);

const start = () =>
  createRoot(root).render(
    <StrictMode>
      <FirstPage />
    </StrictMode>,
  );
// The sky is painted before the interface takes the thread.
requestAnimationFrame(() => setTimeout(start));
