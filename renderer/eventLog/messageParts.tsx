/** Colours parts of a log message: amounts of money, and aircraft with their registration and crew. */
import type { ReactNode } from 'react';
import { languages } from '../../rules/records/columnTypes.ts';
import { EVLOG_HIGHLIGHT_END, EVLOG_HIGHLIGHT_START } from '../state/eventLogStore.ts';
import { texts } from '../texts/texts.ts';

const HIGHLIGHT_REGEX = new RegExp(
  `${EVLOG_HIGHLIGHT_START}([^${EVLOG_HIGHLIGHT_START}${EVLOG_HIGHLIGHT_END}]*)${EVLOG_HIGHLIGHT_END}`,
  'g',
);
const REGISTRATION_PATTERN = /^[A-Za-z0-9-]+$/;
const bracketed = /\(([^()]+)\)/g;

/** The words for captain and copilot in all languages, because old entries stay in the language in which they were written. */
const CREW_ROLES = languages.flatMap((language) => [texts.evlog_role_captain[language], texts.evlog_role_copilot[language]]);

interface CrewPart {
  readonly role: string;
  readonly name: string;
}

interface AircraftLabel {
  readonly registration: string | null;
  readonly crew: readonly CrewPart[];
}

const readCrewPart = (text: string): CrewPart | null => {
  const role = CREW_ROLES.find((word) => text.startsWith(`${word} `));
  return role ? { role, name: text.slice(role.length + 1) } : null;
};

/** Reads the text inside a bracket as an aircraft's label. Returns null when it is anything else, such as a duration. */
const readLabel = (inner: string): AircraftLabel | null => {
  const [head = '', ...rest] = inner.split(' / ');
  const registration = REGISTRATION_PATTERN.test(head) ? head : null;
  const crewText = registration === null ? inner : rest.join(' / ');
  const parts = crewText ? crewText.split(', ').map(readCrewPart) : [];
  const crew = parts.filter((part) => part !== null);
  return crew.length === parts.length && (registration !== null || crew.length > 0) ? { registration, crew } : null;
};

const Label = ({ registration, crew }: AircraftLabel) => (
  <span className="log-aircraft">
    ({registration !== null && <b>{registration}</b>}
    {registration !== null && crew.length > 0 && ' / '}
    {crew.map(({ role, name }, index) => (
      <span key={role}>
        {index > 0 && ', '}
        {role} <i>{name}</i>
      </span>
    ))}
    )
  </span>
);

/**
 * Colours the aircraft labels in `text`, a part of the message that begins at `offset`. In the first part, the words before the
 * first label are coloured, too, because they are the aircraft's name.
 */
const renderMessageWithRegHighlight = (text: string, offset: number): ReactNode[] => {
  const pieces: ReactNode[] = [];
  let end = 0;
  for (const { 0: group, 1: inner = '', index } of text.matchAll(bracketed)) {
    const label = readLabel(inner);
    if (!label) continue;
    const before = text.slice(end, index);
    const isName = offset === 0 && end === 0 && before.endsWith(' ');
    pieces.push(
      isName ? (
        <span key={`${offset}-name`} className="log-name">
          {before.slice(0, -1)}
        </span>
      ) : (
        before
      ),
      isName && ' ',
      <Label key={offset + index} {...label} />,
    );
    end = index + group.length;
  }
  return [...pieces, text.slice(end)];
};

export const renderMessageParts = (text: string): ReactNode[] => {
  const pieces: ReactNode[] = [];
  let end = 0;
  for (const { 0: span, 1: amount, index } of text.matchAll(HIGHLIGHT_REGEX)) {
    pieces.push(...renderMessageWithRegHighlight(text.slice(end, index), end), <strong key={`${index}-amount`}>{amount}</strong>);
    end = index + span.length;
  }
  return [...pieces, ...renderMessageWithRegHighlight(text.slice(end), end)];
};
