export const GachaModal = (_: { readonly onClose: () => void }) => null;
