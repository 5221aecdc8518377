import type { CSSProperties } from 'react';
import './lifeBar.css';

/** How much of its life an aircraft has left. */
export const LifeBar = ({ share, color }: { readonly share: number; readonly color: string }) => (
  <i className="life-bar" style={{ '--share': Math.min(1, share), '--life': color } as CSSProperties} />
);
