import { inject, Injectable } from '@angular/core';
import type { PersonRow } from '../../../../domain/social/groups/person-row.ts';
import { Dialogs } from '../../../core/dialogs/dialogs.ts';
import { Screen } from '../../../core/screen.ts';
import type { GroupIds } from './people-list-service.ts';

/** Of those chosen beforehand the picker needs only the id of the profile; it hands them back as they came. */
export type ChosenPerson = Pick<PersonRow, 'user_id'> & Partial<PersonRow>;

interface Narrowing {
  /** Is not offered. */
  readonly organizer_id?: number | string;
  /** Only the members of these groups are offered. */
  readonly filtergroupId?: GroupIds;
  /** Stands in the title. */
  readonly groupName?: string;
}

export interface PeopleChoice extends Narrowing {
  readonly test?: readonly ChosenPerson[];
  /** "" chooses coordinators, of whom there can be only a few. Any other value tags people. */
  readonly post?: unknown;
  /** Whose coordinators; those of a group come from the whole enterprise. */
  readonly coordinators?: 'GroupCoordinators' | 'EventCoordinators' | 'ProjectCoordinators';
}

export interface InvitationTarget {
  readonly group_id?: number;
  readonly event_id?: number;
  readonly enterprise_id: number;
}
export interface InvitationChoice extends Narrowing {
  readonly test: 'Group' | 'Event';
  readonly 0: InvitationTarget;
}
export type MembersList = InvitationTarget & { readonly members: number[] };

/** Lets the person tick people. Nothing comes back when they leave without confirming. */
@Injectable({ providedIn: 'root' })
export class PeoplePicker {
  readonly #dialogs = inject(Dialogs);
  readonly #screen = inject(Screen);

  open(data: InvitationChoice): Promise<MembersList | undefined>;
  open(data: PeopleChoice): Promise<ChosenPerson[] | undefined>;
  async open(data: InvitationChoice | PeopleChoice): Promise<unknown> {
    const { SelectPeopleComponent } = await import('./select-people.component.ts');
    const size = this.#screen.isMobileWindow()
      ? { width: '100vw', maxWidth: '100vw', height: '100dvh', panelClass: 'full-screen' }
      : { width: '480px', height: 'min(720px, 90vh)' };
    return this.#dialogs.open(SelectPeopleComponent, { data, autoFocus: 'dialog', ...size });
  }
}
