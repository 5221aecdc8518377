import type { CSSProperties } from 'react';

/** Shows a share from 0 to 1 as a bar. Screen readers can't read the bar, so a text beside it must give the same value. */
export const Gauge = ({ share }: { readonly share: number }) => (
  <i className="gauge" style={{ '--share': Math.min(1, Math.max(0, share)) } as CSSProperties} />
);
