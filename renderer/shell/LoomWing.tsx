/** Threads that leave the loom as a warp and gather into a wing. */
export const LoomWing = () => (
  <svg className="loom-wing" viewBox="0 0 1600 900" preserveAspectRatio="xMidYMid slice" aria-hidden="true">
    {Array.from({ length: 34 }, (_, thread) => {
      const share = thread / 33;
      const start = 640 + share * 230;
      const bend = 820 - share * 90;
      const tip = 60 + share ** 1.5 * 620;
      const reach = 1640 - share * 220;
      return (
        <path
          // The threads never change places.
          key={start}
          d={`M-20 ${start}C520 ${bend + 40} 1060 ${bend - 60} ${reach} ${tip}`}
          style={{ opacity: 0.75 - share * 0.55 }}
        />
      );
    })}
  </svg>
);
