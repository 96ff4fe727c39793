import type { PersonRow } from '../../../../domain/social/groups/person-row.ts';
import { figure, fixed, lookup, text } from '../../../framework/columns/column.ts';

export const nameOf = ({ f_name, l_name }: Pick<PersonRow, 'f_name' | 'l_name'>) => `${f_name} ${l_name}`;

export const pictureOfPerson = ({ user_image_path, user_image_name }: PersonRow) =>
  user_image_name ? `${user_image_path}/${user_image_name}` : undefined;

/** Where a person lives and how to ring them; `at` leads to the person within a row. */
export const addressColumns = (at = '') =>
  [
    text(`${at}primary_city`, 'COMMON_ADDRESS_BLOCK.CITY'),
    text(`${at}PrimaryStateName.state_name`, 'COMMON_ADDRESS_BLOCK.STATE'),
    lookup(`${at}country`, 'COMMON_ADDRESS_BLOCK.COUNTRY'),
    figure(`${at}mobile_number`, 'COMMON_FIELDS.PHONE_NUMBER'),
  ].map(fixed);
