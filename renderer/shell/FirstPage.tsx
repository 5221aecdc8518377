import { LoomWing } from './LoomWing.tsx';
import { useWindowSize } from './useWindowSize.ts';
import './FirstPage.css';

const sizes = [
  [1366, 768],
  [1600, 900],
  [1920, 1080],
] as const;

export const FirstPage = () => {
  const size = useWindowSize();
  return (
    <main className="first-page">
      <LoomWing />
      <h1>Wingloom</h1>
      <fieldset aria-label="Window size">
        {sizes.map(([width, height]) => (
          <button key={width} type="button" onClick={() => window.windowAPI.resize(width, height)}>
            {width}x{height}
          </button>
        ))}
      </fieldset>
      <footer>
        <span>{window.appAPI.getVersion()}</span>
        <output>{size}</output>
      </footer>
    </main>
  );
};
