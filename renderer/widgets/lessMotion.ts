/** Whether the system is set to reduce motion. Only scripts need this function, since style sheets have a media query for it. */
export const wantsLessMotion = (): boolean => window.matchMedia('(prefers-reduced-motion: reduce)').matches;
