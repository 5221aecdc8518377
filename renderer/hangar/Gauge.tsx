import type { CSSProperties } from 'react';

/** Beside a text that tells the same. `share`: 0 to 1. */
export const Gauge = ({ share }: { readonly share: number }) => (
  <i className="gauge" style={{ '--share': Math.min(1, Math.max(0, share)) } as CSSProperties} />
);
