/**
 * A text as it is searched: without case and accents, and with one kind of apostrophe. Only the accents of European
 * letters go, since the vowels of Hindi and Telugu are combining marks, too.
 */
export const searchedText = (text: string): string =>
  text
    .normalize('NFD')
    .replace(/[\u0300-\u036f]/g, '')
    .replace(/[‘’]/g, "'")
    .toLowerCase();
