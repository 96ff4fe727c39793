import { inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import {
  STAR_ROLES,
  type ChosenPicture,
  type SquadMember,
  type StarCard,
} from '../../../domain/sports/teams/squad-member.ts';
import { ConfigurationService } from '../../core/configuration/configuration-service.ts';
import { TextForms } from '../../core/texts/text-forms.ts';
import { shown } from '../../framework/forms/form-field.ts';
import type { LinePicture } from '../../framework/lines/lines-declaration.ts';
import { pictureAt } from './pictures.ts';

export async function getStarRoles() {
  const roles = await inject(ConfigurationService).lookupOptions('USER_ROLES');
  return STAR_ROLES.flatMap((name) => roles.filter(({ lookup_name }) => lookup_name === name));
}

type Star = Pick<SquadMember, 'star_profile_id'> & Partial<Omit<StarCard, '_id'>>;

/** A line that was read has the star's card; one that was just added, what the card tells beside the id. */
const cardOf = (line: Partial<Star>) => (typeof line.star_profile_id === 'object' ? line.star_profile_id : line);

export const starName = (line: Star, names = inject(TextForms)): string => names.changeUserNameFormat(cardOf(line));

export function starPicture(line: Star): LinePicture {
  const { f_name, l_name, user_image_path, user_image_name } = { ...line, ...cardOf(line) };
  return { name: `${f_name} ${l_name}`, picture: pictureAt(user_image_path, user_image_name) };
}

/** What a line takes over from the star, or the other line, that was chosen for it. */
export function chosenPicture(chosen: Partial<Star> = {}): ChosenPicture {
  const { user_image_path, user_image_name } = cardOf(chosen);
  return { user_image_path, user_image_name };
}

/** A field of the dialog that adds a member: the text tells why somebody isn't among the stars. */
export const whoIsOffered = <T>(text: string) =>
  ({
    ...shown<T>('SPORT_PAGES.SOMEBODY_MISSING', () => inject(TranslateService).instant(text) as string),
    in: ['create'],
    wide: true,
  }) as const;

/** A member's lines on a phone, for a line table's `phone`. */
export function squadPhoneLines(text: (field: keyof SquadMember) => string): string[] {
  const texts = inject(TranslateService);
  const [role, type, enabled] = [text('user_role'), text('user_type_id'), text('is_active')];
  return [
    text('star_profile_id'),
    texts.instant('SPORT_PAGES.LINE_ROLE', { role }) as string,
    texts.instant(type ? 'SPORT_PAGES.LINE_TYPE_ENABLED' : 'SPORT_PAGES.LINE_ENABLED', { type, enabled }) as string,
  ];
}
