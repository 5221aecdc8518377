import { type ReactNode, useEffect, useRef, useState } from 'react';
import { CATEGORY_ORDER } from '../../rules/missions/missionAirportsByAircraftClass.ts';
import type { MissionAircraftClass, MissionType } from '../../rules/records/mission.ts';
import { toTintStyle } from '../looks/tintStyle.ts';
import { type TextKey, t } from '../texts/texts.ts';
import { useLayer } from '../widgets/layers.ts';
import { MISSION_TYPE_STYLE } from './badges.tsx';
import { type BoardFilter, chooseSortKey, hasFilter, noFilter, type SortKey, toggleChoice } from './boardFilter.ts';

const filterTypes: readonly MissionType[] = ['Cargo', 'PAX', 'VIP', 'MEDEVAC', 'Smuggling'];
const CAT_SHORT: Readonly<Record<MissionAircraftClass, string>> = { Single: 'S', Multi: 'M', Jet: 'Jet', Airliner: 'AL' };
const sortTexts: Readonly<Record<SortKey, TextKey>> = {
  distance: 'mls_sort_distance',
  reward: 'mls_sort_reward',
  remaining: 'mls_sort_time',
};

type MenuName = 'type' | 'cat' | 'sort';

interface Option {
  readonly key: string;
  readonly text: string;
  /** The symbol before a chosen option. Empty for an option that isn't chosen. */
  readonly sign: string;
  /** The colour of a chosen option. */
  readonly color?: string | false;
  readonly choose: () => void;
}

interface Props {
  readonly filter: BoardFilter;
  readonly onChange: (filter: BoardFilter) => void;
  readonly children: ReactNode;
}

export const FilterBar = ({ filter, onChange, children }: Props) => {
  const [open, setOpen] = useState<MenuName | null>(null);
  const bar = useRef<HTMLDivElement>(null);
  useEffect(() => {
    const close = ({ button, target }: MouseEvent) => {
      // Only the left button closes the menu here. If pressing the mouse's back button closed the menu, releasing that button
      // would leave the screen, too.
      if (button === 0 && !bar.current?.contains(target as Node)) setOpen(null);
    };
    document.addEventListener('mousedown', close);
    return () => document.removeEventListener('mousedown', close);
  }, []);

  useLayer(
    bar,
    () => {
      // The focused option disappears with the menu, so the menu's button takes the focus.
      bar.current?.querySelector<HTMLElement>('[aria-expanded="true"]')?.focus();
      setOpen(null);
    },
    open !== null,
  );

  const { types, categories, sortBy, sortAsc } = filter;
  const arrow = sortAsc ? '↑' : '↓';
  const counted = (key: TextKey, { length }: readonly unknown[]): string => `${t(key)}${length ? ` ${length}` : ''}`;
  const menu = (name: MenuName, text: string, isUsed: boolean, options: readonly Option[]) => (
    <div className="menu">
      <button
        type="button"
        className={isUsed || open === name ? 'used' : ''}
        aria-expanded={open === name}
        onClick={() => setOpen(open === name ? null : name)}
      >
        {text} <i aria-hidden>{open === name ? '▲' : '▼'}</i>
      </button>
      {open === name && (
        <ul className="panel">
          {options.map(({ key, text: option, sign, color, choose }) => (
            <li key={key}>
              <button type="button" aria-pressed={sign !== ''} onClick={choose}>
                <span className="mark" aria-hidden>
                  {sign}
                </span>
                {color ? (
                  <span className="tinted" style={toTintStyle(color)}>
                    {option}
                  </span>
                ) : (
                  option
                )}
              </button>
            </li>
          ))}
        </ul>
      )}
    </div>
  );
  return (
    <div ref={bar} className="filters">
      {menu(
        'type',
        counted('mls_filter_type', types),
        types.length > 0,
        filterTypes.map((type) => ({
          key: type,
          text: type,
          sign: types.includes(type) ? '✓' : '',
          color: types.includes(type) && MISSION_TYPE_STYLE[type],
          choose: () => onChange({ ...filter, types: toggleChoice(types, type) }),
        })),
      )}
      {menu(
        'cat',
        counted('mls_filter_aircraft', categories),
        categories.length > 0,
        CATEGORY_ORDER.map((category) => ({
          key: category,
          text: CAT_SHORT[category],
          sign: categories.includes(category) ? '✓' : '',
          choose: () => onChange({ ...filter, categories: toggleChoice(categories, category) }),
        })),
      )}
      {menu(
        'sort',
        sortBy ? `${t(sortTexts[sortBy])} ${arrow}` : t('mls_filter_sort'),
        sortBy !== null,
        (Object.keys(sortTexts) as SortKey[]).map((key) => ({
          key,
          text: t(sortTexts[key]),
          sign: key === sortBy ? arrow : '',
          choose: () => onChange(chooseSortKey(filter, key)),
        })),
      )}
      {hasFilter(filter) && (
        <button type="button" onClick={() => onChange({ ...noFilter, sortAsc })}>
          {t('mls_filter_reset')}
        </button>
      )}
      {children}
    </div>
  );
};
