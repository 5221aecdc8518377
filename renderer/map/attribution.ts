const safeTag = (tag: string): string => {
  const address = /^<a\s/i.test(tag) && /\shref="(https:\/\/[^"<>]+)"/i.exec(tag)?.[1];
  if (address) return `<a href="${address}" target="_blank">`;
  return tag.toLowerCase() === '</a>' ? tag : '';
};

/** The map takes the names of its makers for HTML, and they come from its server: of that, words and links stay. */
export const safeAttribution = (html: string): string => html.replace(/<[^>]*>?/g, safeTag);
