/** For whoever learns that the stores are behind the server: it renews leases and takes aircraft back by itself. */

type Bring = () => Promise<void>;

let bring: Bring | null = null;

/** Done when the stores show what the server knows now, or it is clear that they can't yet. */
export const bringCompanyInLine: Bring = async () => bring?.();

/** Gives the function that ends it. */
export const bringCompanyInLineBy = (own: Bring): (() => void) => {
  bring = own;
  return () => {
    if (bring === own) bring = null;
  };
};
