import type { ReactNode } from 'react';
import { LineIcon } from './LineIcon.tsx';

const Icon = ({ children }: { readonly children: ReactNode }) => (
  <LineIcon className="icon" width="20" height="20">
    {children}
  </LineIcon>
);

export const PlaneIcon = () => (
  <Icon>
    <path
      fill="currentColor"
      stroke="none"
      d="M21 15.6v-1.9l-7.6-4.8V3.7a1.4 1.4 0 0 0-2.8 0v5.2L3 13.7v1.9l7.6-2.3v5.1l-2.1 1.6v1.5l3.5-.9 3.5.9V20l-2.1-1.6v-5.1z"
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

export const BinIcon = () => (
  <Icon>
    <path d="M4.5 7h15M9.5 7V4.5h5V7M6.5 7l.9 12.5h9.2L17.5 7M10.3 10.8v5M13.7 10.8v5" />
  </Icon>
);

export const SettingsIcon = () => (
  <Icon>
    <circle cx="12" cy="12" r="6.4" />
    <circle cx="12" cy="12" r="2" />
    <path
      strokeWidth="2.6"
      d="M12 3v2.4M12 18.6V21M3 12h2.4M18.6 12H21M5.6 5.6l1.7 1.7M16.7 16.7l1.7 1.7M18.4 5.6l-1.7 1.7M7.3 16.7l-1.7 1.7"
    />
  </Icon>
);
