/*
 * Turns a person's row into the short texts shown beside them. Missing parts are left out rather
 * than shown as gaps.
 */
import { inject, Injectable } from '@angular/core';
import { timeSince } from '../../../../domain/dates/time-since.ts';
import type { PersonRow } from '../../../../domain/social/groups/person-row.ts';
import { LookupNames } from '../../../core/configuration/lookup-names.ts';
import { nameOf, pictureOfPerson } from './person-columns.ts';

const BETWEEN = ' · ';

/** What the lines of the directory and the picker say of a person. */
@Injectable({ providedIn: 'root' })
export class PersonTexts {
  readonly #lookups = inject(LookupNames);

  readonly name = nameOf;
  readonly picture = pictureOfPerson;

  secondLine({ secondLine, user_role, userAttributeValues }: PersonRow): string {
    // A second line in the row wins; the translated role stands in when that is missing or empty.
    const what = secondLine || (user_role && this.#lookups.lookupLanguageTranslations(user_role.lookup_id));
    // Filtering first keeps the separator between two texts only: "Nurse" and "Ward 3" give "Nurse
    // · Ward 3", "Nurse" alone stays as it is.
    return [what, userAttributeValues?.[0]?.attribute_value].filter(Boolean).join(BETWEEN);
  }
  groups({ primaryGroup, secondaryGroup }: PersonRow): string {
    return [primaryGroup, secondaryGroup].filter(Boolean).join(BETWEEN);
  }
  /** For somebody who has never signed in, when they joined. */
  seenAt({ lastSeenInfo, createdAt }: PersonRow): string {
    return lastSeenInfo[0]?.last_active ?? createdAt;
  }
  /**
   * Goes with the date from seenAt(): an empty `lastSeenInfo` means that the date is the one of
   * joining.
   */
  seenKey({ lastSeenInfo }: PersonRow): string {
    return lastSeenInfo.length ? 'PEOPLE.CONNECTED_AGO' : 'PEOPLE.JOINED_AGO';
  }
  lastSeen(person: PersonRow): string {
    return timeSince(this.seenAt(person), new Date(), document.documentElement.lang || 'en');
  }
}
