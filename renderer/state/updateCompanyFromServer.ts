/**
 * Lets any part of the page update the stores from the server. This is needed because the server also changes the company by
 * itself, for example when it renews a lease or takes a leased aircraft back.
 */

type Bring = () => Promise<void>;

let bring: Bring | null = null;

/** Updates the stores from the server. Resolves when this is done or has failed. */
export const updateCompanyFromServer: Bring = async () => bring?.();

/** Sets the function that `updateCompanyFromServer` calls. Returns the function that removes it again. */
export const registerCompanyUpdater = (own: Bring): (() => void) => {
  bring = own;
  return () => {
    if (bring === own) bring = null;
  };
};
