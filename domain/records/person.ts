import type { PersonRef } from './references.ts';

export const fullName = (person?: Partial<Pick<PersonRef, 'f_name' | 'l_name'>>) =>
  [person?.f_name, person?.l_name].filter(Boolean).join(' ');

/** As lists and headings name people: "Fernandes, Maya". */
export const listedName = (person?: Partial<Pick<PersonRef, 'f_name' | 'l_name'>> | null): string =>
  [person?.l_name, person?.f_name].filter(Boolean).join(', ');

/** The picture's path below the media base. */
export const pictureOf = (person?: Pick<PersonRef, 'user_image_path' | 'user_image_name'>) =>
  person?.user_image_path && person.user_image_name ? `${person.user_image_path}/${person.user_image_name}` : undefined;
