/** Members that several services have under the same name. The type of the joined services leaves them out. */
type OwnName = 'handlers' | 'retrySenders';

type NamesOf<Service> = Service extends unknown ? Exclude<keyof Service, OwnName> : never;

/** The names of members that two of the services have. */
type Twins<Services> = Services extends [infer First, ...infer Others]
  ? (NamesOf<First> & NamesOf<Others[number]>) | Twins<Others>
  : never;

type Joined<Services> = Services extends [infer First, ...infer Others] ? Omit<First, OwnName> & Joined<Others> : unknown;

/**
 * Returns all members of these services. If two have the same name, this doesn't compile, since the later would replace the
 * earlier.
 */
export const joinIntoOneObject = <Services extends object[]>(
  ...services: Services & ([Twins<Services>] extends [never] ? unknown : { twins: Twins<Services> })
): Joined<Services> => Object.assign({}, ...services);
