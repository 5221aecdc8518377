import { PathIcon } from '../../widgets/LineIcon.tsx';

const shapes = {
  pin: ['M12 21s7-6.1 7-11.5A7 7 0 0 0 5 9.5C5 14.9 12 21 12 21Z', 'M12 9.5v.01'],
  arrow: ['M4 12h16', 'm14 6 6 6-6 6'],
  users: [
    'M9 11a3.5 3.5 0 1 0 0-7 3.5 3.5 0 0 0 0 7Z',
    'M2.5 20c0-3.6 2.9-6 6.5-6s6.5 2.4 6.5 6',
    'M16 4.4a3.5 3.5 0 0 1 0 6.2',
    'M18 14.4c2.2.8 3.5 2.9 3.5 5.6',
  ],
  plane: ['M21 3 3 10.5l7 3.5 3.5 7L21 3Z', 'm10 14 4-4'],
  warning: ['M12 4 2.5 20h19L12 4Z', 'M12 10v4.5', 'M12 17.4v.01'],
} as const;

export const Icon = ({ name }: { readonly name: keyof typeof shapes }) => <PathIcon className="line-icon" lines={shapes[name]} />;
