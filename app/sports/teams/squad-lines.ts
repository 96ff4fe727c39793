import { inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { STAR_ROLES, type SquadMember } from '../../../domain/sports/teams/squad-member.ts';
import { ConfigurationService } from '../../core/configuration/configuration-service.ts';

export async function getStarRoles() {
  const roles = await inject(ConfigurationService).lookupOptions('USER_ROLES');
  return STAR_ROLES.flatMap((name) => roles.filter(({ lookup_name }) => lookup_name === name));
}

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
