/** Signs of the header bar: lines in the colour of the text, as high as it is. */
import type { ReactNode } from 'react';

const Icon = ({ children }: { readonly children: ReactNode }) => (
  <svg className="icon" viewBox="0 0 24 24" aria-hidden="true">
    {children}
  </svg>
);

export const PlaneIcon = () => (
  <Icon>
    <path
      className="filled"
      d="M21 15.6v-1.9l-7.6-4.8V3.7a1.4 1.4 0 0 0-2.8 0v5.2L3 13.7v1.9l7.6-2.3v5.1l-2.1 1.6v1.5L12 20.6l3.5.9V20l-2.1-1.6v-5.1z"
    />
  </Icon>
);

export const PencilIcon = () => (
  <Icon>
    <path d="M4 20l1-4.4L16.2 4.4a1.9 1.9 0 0 1 2.7 0l.7.7a1.9 1.9 0 0 1 0 2.7L8.4 19z" />
  </Icon>
);

export const MailIcon = () => (
  <Icon>
    <rect x="3" y="5.5" width="18" height="13.5" rx="2.5" />
    <path d="M3.8 7.5l8.2 6 8.2-6" />
  </Icon>
);

export const SettingsIcon = () => (
  <Icon>
    <circle cx="12" cy="12" r="6.4" />
    <circle cx="12" cy="12" r="2" />
    <path
      className="teeth"
      d="M12 3v2.4M12 18.6V21M3 12h2.4M18.6 12H21M5.6 5.6l1.7 1.7M16.7 16.7l1.7 1.7M18.4 5.6l-1.7 1.7M7.3 16.7l-1.7 1.7"
    />
  </Icon>
);
