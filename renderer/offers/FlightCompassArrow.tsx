import { bearingToDir } from './boardRows.ts';

/** Shows in which direction a flight goes. `bearing` is null while an airport isn't known. */
export const FlightCompassArrow = ({ bearing }: { readonly bearing: number | null }) => (
  <span className="compass">
    {bearing === null ? (
      '—'
    ) : (
      <svg viewBox="0 0 24 24" aria-hidden style={{ rotate: `${bearing}deg` }}>
        <path d="M12 21V4M5.5 10.5 12 4l6.5 6.5" />
      </svg>
    )}
    <small>{bearing === null ? '—' : bearingToDir(bearing)}</small>
  </span>
);
