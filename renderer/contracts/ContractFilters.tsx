import {
  REQUIRED_CLASS_FILTERS,
  toggleRequiredClassFilter,
  toggleSortMode,
} from '../../rules/missions/competitiveContractBoard.ts';
import { t } from '../texts/texts.ts';
import type { ContractFilter } from './shownContracts.ts';

/** The label of each sort button, for descending and for ascending order. */
const sorts = {
  reward: { desc: 'cmp_sort_reward_desc', asc: 'cmp_sort_reward_asc' },
  class: { desc: 'cmp_sort_class_desc', asc: 'cmp_sort_class_asc' },
  distance: { desc: 'cmp_sort_dep_distance_desc', asc: 'cmp_sort_dep_distance_asc' },
} as const;
type SortField = keyof typeof sorts;

interface Props {
  readonly filter: ContractFilter;
  readonly hasAircraft: boolean;
  readonly onChange: (filter: ContractFilter) => void;
}

export const ContractFilters = ({ filter, hasAircraft, onChange }: Props) => {
  const { sort, classes, isOwnOnly } = filter;
  return (
    <div className="filters contract-filters">
      {/* biome-ignore lint/a11y/useSemanticElements: a fieldset would add a frame and a legend */}
      <div role="group" aria-label={t('cmp_sort_label')}>
        {(Object.keys(sorts) as SortField[]).map((field) => (
          <button
            key={field}
            type="button"
            className={sort.startsWith(field) ? 'used' : ''}
            onClick={() => onChange({ ...filter, sort: toggleSortMode(sort, field) })}
          >
            {t(sorts[field][sort === `${field}-asc` ? 'asc' : 'desc'])}
          </button>
        ))}
      </div>
      <button
        type="button"
        className={isOwnOnly ? 'used' : ''}
        aria-pressed={isOwnOnly}
        disabled={!hasAircraft}
        onClick={() => onChange({ ...filter, isOwnOnly: !isOwnOnly })}
      >
        {t('cmp_filter_my_aircraft')}
      </button>
      {/* biome-ignore lint/a11y/useSemanticElements: a fieldset would add a frame and a legend */}
      <div role="group" aria-label={t('cmp_class_filter_label')}>
        {REQUIRED_CLASS_FILTERS.map(({ requiredClass, textKey }) => (
          <button
            key={requiredClass}
            type="button"
            className={classes.includes(requiredClass) ? 'used' : ''}
            aria-pressed={classes.includes(requiredClass)}
            onClick={() => onChange({ ...filter, classes: toggleRequiredClassFilter(classes, requiredClass) })}
          >
            {t(textKey)}
          </button>
        ))}
      </div>
    </div>
  );
};
