export const RecruitmentShareIcon = () => (
  <svg width="18" height="18" viewBox="0 0 18 18" fill="none" stroke="currentColor" strokeWidth="1.6" aria-hidden="true">
    <circle cx="4.5" cy="9" r="2.2" />
    <circle cx="13" cy="4" r="2.2" />
    <circle cx="13" cy="14" r="2.2" />
    <path d="M6.4 7.9l4.7-2.8M6.4 10.1l4.7 2.8" />
  </svg>
);
