import { signal } from '@angular/core';
import type { ChosenPerson, InvitationChoice, MembersList, PeopleChoice } from './people-picker.ts';

const COORDINATOR_LIMITS = { ProjectCoordinators: 5, EventCoordinators: 5, GroupCoordinators: 5 };
export const MOST_COORDINATORS = Math.min(...Object.values(COORDINATOR_LIMITS));

export const isInvitation = (data: InvitationChoice | PeopleChoice): data is InvitationChoice =>
  typeof data.test === 'string';

/** Who is ticked in the people picker. It goes by ids, so that ticks outlast paging and searching. */
export class PeopleSelection {
  readonly selectedUsers = signal<readonly ChosenPerson[]>([]);
  readonly #data: InvitationChoice | PeopleChoice;
  #isTouched = false;

  constructor(data: InvitationChoice | PeopleChoice) {
    this.#data = data;
    if (!isInvitation(data)) this.selectedUsers.set(data.test ?? []);
  }

  has({ user_id }: ChosenPerson): boolean {
    return this.selectedUsers().some((one) => one.user_id === user_id);
  }

  /** False when that would be one coordinator too many. */
  toggle(person: ChosenPerson): boolean {
    const others = this.selectedUsers().filter(({ user_id }) => user_id !== person.user_id);
    const isLimited = !isInvitation(this.#data) && this.#data.post === '';
    if (!this.has(person) && isLimited && others.length >= MOST_COORDINATORS) return false;
    this.#isTouched = true;
    this.selectedUsers.set(this.has(person) ? others : [...others, person]);
    return true;
  }

  /** An invitation needs somebody; any other choice may be emptied. */
  showButton(): boolean {
    return this.selectedUsers().length > 0 || (this.#isTouched && !isInvitation(this.#data));
  }

  result(): MembersList | ChosenPerson[] {
    if (!isInvitation(this.#data)) return [...this.selectedUsers()];
    const { group_id, event_id, enterprise_id } = this.#data[0];
    const members = this.selectedUsers().map(({ user_id }) => user_id);
    return { ...(this.#data.test === 'Group' ? { group_id } : { event_id }), enterprise_id, members };
  }
}
