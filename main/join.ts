/** What a service answers the page itself, and sends again, is for nobody else. */
type OwnName = 'handlers' | 'retrySenders';

type NamesOf<Service> = Service extends unknown ? Exclude<keyof Service, OwnName> : never;

/** Names that two of the services have. */
type Twins<Services> = Services extends [infer First, ...infer Others]
  ? (NamesOf<First> & NamesOf<Others[number]>) | Twins<Others>
  : never;

type Joined<Services> = Services extends [infer First, ...infer Others] ? Omit<First, OwnName> & Joined<Others> : unknown;

/** All that these services offer. Two members of one name don't compile: the later would win in silence. */
export const join = <Services extends object[]>(
  ...services: Services & ([Twins<Services>] extends [never] ? unknown : { twins: Twins<Services> })
): Joined<Services> => Object.assign({}, ...services);
