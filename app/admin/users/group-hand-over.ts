/*
 * Walks through the groups that a person organizes and asks for a successor for each, one dialog
 * at a time. `ask` reads the groups once, lets `#choose` offer those that are left, and takes the
 * chosen one off the list until it is empty. Nothing is saved here: the caller gets the collected
 * entries.
 */
import { inject, Injectable } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import type { HandedGroup, OrganizedGroup, Successor } from '../../../domain/admin/users/group-hand-over.ts';
import type { UserProfile } from '../../../domain/admin/users/user-profile.ts';
import { UserService } from '../../core/users/user-service.ts';
import { FormDialogs } from '../../framework/forms/form-dialogs.ts';

interface Choice {
  group: OrganizedGroup;
  organizer: Successor;
}

/** Finds a new organizer for each group of somebody who is to be inactivated. */
@Injectable({ providedIn: 'root' })
export class GroupHandOver {
  readonly #users = inject(UserService);
  readonly #forms = inject(FormDialogs);
  readonly #texts = inject(TranslateService);

  /** The `dependent_groups` of the status change; nothing when the dialog was cancelled. */
  async ask(person: Pick<UserProfile, '_id' | 'display_name'>): Promise<HandedGroup[] | undefined> {
    // Somebody without groups gets an empty list and no dialog, which callers must tell apart from
    // the undefined of a cancelled one.
    let left = await this.#users.getUserOraganizedGroups(person._id);
    // Taken before the loop, as `left` shrinks: with three groups, the second dialog says step 2
    // of 3.
    const total = left.length;
    const entries: HandedGroup[] = [];
    while (left.length) {
      const step = { name: person.display_name, step: entries.length + 1, total };
      const choice = await this.#choose(left, this.#texts.instant('USERS.HAND_OVER_TEXT', step) as string);
      // Cancelling at any step discards the earlier answers too.
      if (!choice) return undefined;
      entries.push({ group: choice.group, organizer: choice.organizer, organizer_id: person._id });
      left = left.filter(({ _id }) => _id !== choice.group._id);
    }
    return entries;
  }

  async #choose(groups: readonly OrganizedGroup[], text: string): Promise<Choice | undefined> {
    // The first remaining group is preselected, and both fields store whole objects, so the result
    // carries the `_id` that `ask` filters by.
    return (await this.#forms.ask<Choice>({
      title: 'USERS.HAND_OVER',
      text,
      ids: { dialog: 'userGroupOrganizerModal' },
      submitLabel: groups.length > 1 ? 'USERS.NEXT_GROUP' : undefined,
      values: { group: groups[0] },
      layout: [
        {
          name: 'group',
          label: 'COMMON_FIELDS.GROUP',
          control: 'select',
          required: true,
          store: 'whole',
          options: groups,
          clears: ['organizer'],
        },
        {
          name: 'organizer',
          label: 'USERS.NEW_ORGANIZER',
          control: 'search',
          required: true,
          store: 'whole',
          dependsOn: ['group'],
          options: ({ values }) => (values.group ? this.#users.getGroupMembers(values.group._id) : []),
        },
      ],
    })) as Choice | undefined;
  }
}
