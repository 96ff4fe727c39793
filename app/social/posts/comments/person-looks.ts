import type { PersonRef } from '../../../../domain/records/references.ts';

type Person = Partial<Pick<PersonRef, 'f_name' | 'l_name' | 'user_image_path' | 'user_image_name'>>;

export const nameOf = (person?: Person): string => [person?.f_name, person?.l_name].filter(Boolean).join(' ');

/** Below the asset base; nothing for someone without a picture. */
export const pictureOf = (person?: Person): string | undefined =>
  person?.user_image_path && person.user_image_name ? `${person.user_image_path}/${person.user_image_name}` : undefined;
