import { PathIcon } from '../../widgets/LineIcon.tsx';

const shapes = {
  receipt: ['M6 3h12v18l-2.4-1.8L13.2 21 12 19.2 10.8 21l-2.4-1.8L6 21V3Z', 'M9 8h6M9 11.5h6M9 15h4'],
  rent: ['M5 21V4h14v17M3 21h18', 'M9 8h1.5M13.5 8H15M9 12h1.5M13.5 12H15M10.5 21v-4h3v4'],
  salary: [
    'M9 11a3.5 3.5 0 1 0 0-7 3.5 3.5 0 0 0 0 7Z',
    'M2.5 20c0-3.6 2.9-6 6.5-6s6.5 2.4 6.5 6',
    'M16 4.4a3.5 3.5 0 0 1 0 6.2M18 14.4c2.2.8 3.5 2.9 3.5 5.6',
  ],
  interest: ['M3 9.5 12 4l9 5.5H3Z', 'M5.5 12v5M10 12v5M14 12v5M18.5 12v5M3 20h18'],
  landing: ['m3 6.5 3 .5 3 4 5 1.3L11.6 6l2 .5 4.6 6.8c1.6.5 2.8 1.2 2.6 2-.2.7-1.5.8-3.1.4L5 12.2 3 6.5Z', 'M3 20h18'],
  lighting: ['M9 17.5c0-2.3-3-3.6-3-7.5a6 6 0 0 1 12 0c0 3.9-3 5.2-3 7.5H9Z', 'M10 21h4'],
  parking: ['M12 21a9 9 0 1 0 0-18 9 9 0 0 0 0 18Z', 'M10 17V7.5h3a2.8 2.8 0 0 1 0 5.6h-3'],
} as const;

export type ExpenseKind = keyof typeof shapes;

export const ExpenseIcon = ({ kind }: { readonly kind: ExpenseKind }) => <PathIcon lines={shapes[kind]} />;
