import type { CSSProperties } from 'react';
import './aircraftLifeBar.css';

/** Shows how much of an aircraft's life is left. `share` is a fraction from 0 to 1. */
export const AircraftLifeBar = ({ share, color }: { readonly share: number; readonly color: string }) => (
  <i className="life-bar" style={{ '--share': Math.min(1, share), '--life': color } as CSSProperties} />
);
