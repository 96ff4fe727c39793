/*
 * Decides what may be done with a person and carries it out for the lists that show people.
 * offers() is the gate: openSheet() shows just the entries it allows and runs the method of the
 * same name on a tap. The methods themselves do not ask it again, so whoever calls them directly
 * has to. Both kinds of call first leave their data in CallService and then open the call page.
 */
import { inject, Injectable } from '@angular/core';
import { Router } from '@angular/router';
import { beginsWithPeople } from '../../../../domain/admin/users/managing-people.ts';
import type { Group } from '../../../../domain/social/groups/group.ts';
import { locatedAddress } from '../../../../domain/social/groups/located-address.ts';
import type { PeopleReply, PersonRow } from '../../../../domain/social/groups/person-row.ts';
import { CallService } from '../../../core/calls/call-service.ts';
import { ActionSheet } from '../../../core/dialogs/action-sheet.ts';
import { ChatOpener } from '../../../core/navigation/chat-opener.ts';
import { AuthService } from '../../../core/rest/auth-service.ts';
import { session } from '../../../core/session/session.ts';
import { TextForms } from '../../../core/texts/text-forms.ts';
import { Locator } from '../../../facilities/index.ts';
import { RowContexts } from '../../../framework/table/row-contexts.ts';
import { ReportPopup } from '../../posts/reports/report-popup.ts';
import { subjectOf } from '../groups-service.ts';
import { nameOf } from './person-columns.ts';

/** `user_id` is the id of the profile. */
export type Person = Pick<PersonRow, 'user_id' | 'f_name' | 'l_name'> & Partial<PersonRow>;

/**
 * The first item of an entry is both the tool that offers() knows and the method that openSheet()
 * calls, so a new entry needs both. The order here is the order in the sheet.
 */
const SHEET = [
  ['chat', 'COMMON_PAGE_TITLES.MESSAGE', 'message'],
  ['locate', 'NOTIFICATIONS.LOCATE', 'location-dot'],
  ['report', 'COMMON_BUTTONS.BUTTON_REPORT', 'flag'],
] as const;

/** What can be done with a person wherever one is listed. */
@Injectable({ providedIn: 'root' })
export class PersonActions {
  readonly #router = inject(Router);
  readonly #chats = inject(ChatOpener);
  readonly #calls = inject(CallService);
  readonly #reports = inject(ReportPopup);
  readonly #sheet = inject(ActionSheet);
  readonly #texts = inject(TextForms);
  readonly #rest = inject(AuthService);
  readonly #locator = inject(Locator);
  readonly #rows = inject(RowContexts);

  /**
   * A getter, because the service lives as long as the app and has to see a later change of the
   * session.
   */
  get me(): number {
    return session.me;
  }

  offers(tool: 'chat' | 'call' | 'locate' | 'report', person: Person): boolean {
    // Stands before the check for oneself, as it depends on nothing but an address: one's own line
    // can be located too.
    if (tool === 'locate') return locatedAddress(person) !== '';
    if (person.user_id === this.me) return false;
    // A report is open to every role. A chat needs a role that beginsWithPeople() accepts, and a
    // call needs voice calling switched on as well.
    return tool === 'report' || (beginsWithPeople(session.role) && (tool === 'chat' || this.#rows.now().voiceCalling));
  }

  addressOf(profileId: number): string {
    return profileId === this.me ? `/myprofile/${profileId}/view` : `/users/users/${profileId}/view`;
  }
  profile(profileId: number): Promise<boolean> {
    return this.#router.navigateByUrl(this.addressOf(profileId));
  }
  chat({ user_id }: Pick<Person, 'user_id'>): Promise<boolean> {
    return this.#chats.withPerson(user_id);
  }

  call(person: Person): Promise<boolean> {
    // The address of the call page names nobody, so the data has to be set before navigating.
    this.#calls.setUserDataForAudioVideoCall(person.user_id, false, false, this.#texts.changeUserNameFormat(person));
    return this.#router.navigateByUrl('/call');
  }
  callGroup(of: Group, members: readonly Person[]): Promise<boolean> {
    const { group, enterprise } = subjectOf(of);
    const user_profile = members.map(({ user_id, f_name, l_name }) => ({
      user_profile_id: user_id,
      f_name,
      l_name,
      group,
    }));
    // The group stands in each member's entry as well as in the invitation. The members go in as
    // given; nobody is filtered out here.
    this.#calls.setGroupCallInvitation({ group, status: 'INVITED', enterprise, user_profile });
    return this.#router.navigateByUrl('/call');
  }

  locate(person: Person): void {
    // The spread has to supply both the address and the window name, so that 'noopener' lands in
    // third place, where open() expects the features.
    window.open(...this.#texts.getLocationMapUrl(locatedAddress(person)), 'noopener');
  }

  /** For someone known by their id alone: on a floor plan, else by the address, which only members are shown. */
  async locateUser(profileId: number, page: 'messagehistory' | 'callhistory'): Promise<boolean> {
    // The server is asked for the person only when the locator has not found them.
    if (await this.#locator.singlelocateuser(profileId, page)) return true;
    const reply = await this.#rest.read<PeopleReply>(`api/v1/people?_id=${profileId}`, { quiet: true });
    const [person] = reply.result.result.rows;
    // An empty reply leaves `person` undefined. False tells the caller that neither way has led
    // anywhere.
    if (!person || !locatedAddress(person)) return false;
    this.locate(person);
    return true;
  }

  /** True when a report was sent. */
  report({
    user_id,
    f_name,
    l_name,
    user_role,
    user_image_path,
    user_image_name,
    lastSeenInfo,
  }: Person): Promise<boolean> {
    // Null picture fields become undefined, and without a last visit `last_active` is undefined
    // too.
    return this.#reports.open({
      user_id,
      f_name,
      l_name,
      user_role,
      user_image_path: user_image_path ?? undefined,
      user_image_name: user_image_name ?? undefined,
      last_active: lastSeenInfo?.[0]?.last_active,
    });
  }

  /** One's own line leads to the profile, which is all there is to do with it. */
  openSheet(person: Person, reported: () => void): Promise<void> {
    const entries = SHEET.filter(([tool]) => this.offers(tool, person)).map(([tool, text, icon]) => ({
      text,
      icon,
      // chat() can resolve to true as well, hence the check for 'report'. locate() returns
      // nothing, which ends the chain at once.
      handler: async () => (await this[tool](person)) && tool === 'report' && reported(),
    }));
    const profile = { text: 'PEOPLE.PROFILE', icon: 'user', handler: () => this.profile(person.user_id) };
    // On one's own line offers() has already ruled out chat and report, so the profile is joined
    // at most by locating.
    return this.#sheet.present(person.user_id === this.me ? [profile, ...entries] : entries, nameOf(person));
  }
}
