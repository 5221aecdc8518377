/**
 * Lets any part of the page update the stores from the server. This is needed because the server also changes the company by
 * itself, for example when it renews a lease or takes a leased aircraft back.
 */

type Update = () => Promise<void>;

let update: Update | null = null;

/** Updates the stores from the server. Resolves when this is done or has failed. */
export const updateCompanyFromServer: Update = async () => update?.();

/** Sets the function that `updateCompanyFromServer` calls. Returns the function that removes it again. */
export const registerCompanyUpdater = (own: Update): (() => void) => {
  update = own;
  return () => {
    if (update === own) update = null;
  };
};
