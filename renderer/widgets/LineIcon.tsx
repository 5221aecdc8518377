import type { SVGProps } from 'react';

/** An icon drawn in lines of the text's colour. Emoji would look different on every system, or be missing. */
export const LineIcon = (props: SVGProps<SVGSVGElement>) => (
  <svg
    viewBox="0 0 24 24"
    fill="none"
    stroke="currentColor"
    strokeWidth="1.7"
    strokeLinecap="round"
    strokeLinejoin="round"
    aria-hidden="true"
    {...props}
  />
);

/** A `LineIcon` made of these SVG paths. */
export const PathIcon = ({ lines, className }: { readonly lines: readonly string[]; readonly className?: string }) => (
  <LineIcon className={className}>
    {lines.map((line) => (
      <path key={line} d={line} />
    ))}
  </LineIcon>
);
