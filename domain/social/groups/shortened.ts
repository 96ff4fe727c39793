/** The beginning of a text that is longer than the limit; nothing for one that fits. */
export const shortened = (text: string, limit: number): string | undefined =>
  text.length > limit ? text.slice(0, limit - 1) : undefined;
