import type { SVGProps } from 'react';

/** A sign drawn in lines of the text's colour. The emoji for it look different on every system, or are missing. */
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

/** The same, of nothing but lines. */
export const LineSign = ({ lines, className }: { readonly lines: readonly string[]; readonly className?: string }) => (
  <LineIcon className={className}>
    {lines.map((line) => (
      <path key={line} d={line} />
    ))}
  </LineIcon>
);
