import { Component, computed, inject, input, resource, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { InviteCandidate } from '../../../domain/events/event-people.ts';
import { fullText, isSeatLimitExceeded, seatsLeft } from '../../../domain/events/event-rules.ts';
import { event } from '../../../domain/events/event.ts';
import { core } from '../../../domain/records/record-core.ts';
import { Analytics } from '../../core/analytics.ts';
import { LoggerService } from '../../core/logger.ts';
import { MenuCounts } from '../../core/menu-counts.ts';
import { PageNavigation } from '../../core/navigation/page-navigation.ts';
import { Screen } from '../../core/screen.ts';
import { figure, lookup, text } from '../../framework/columns/column.ts';
import { ButtonComponent } from '../../framework/controls/button.component.ts';
import { FormStore } from '../../framework/forms/form-store.ts';
import type { PageTitleItem } from '../../framework/header/page-header-items.ts';
import { PageheaderComponent } from '../../framework/header/page-header.component.ts';
import { kind } from '../../framework/kinds/kind.ts';
import { under } from '../../framework/kinds/mount.ts';
import { RecordListComponent } from '../../framework/lists/record-list.component.ts';
import { RecordUnreadComponent } from '../../framework/views/record-unread.component.ts';
import { EventsService } from '../events-service.ts';

const SOURCE = 'EventsInviteMembersComponent';

const candidates = kind(core<InviteCandidate>({ path: 'userprofiles', display: 'user', page: 'EVENTS' }), {
  title: 'COMMON_BUTTONS.BUTTON_INVITE_MEMBERS',
  base: '/events/events/:parentId/invite',
  parent: under(event, { key: 'event_id' }),
  logAs: SOURCE,
  fields: {},
  list: {
    columns: [
      text('user', 'COMMON_FIELDS.USER_NAME'),
      text('city', 'COMMON_ADDRESS_BLOCK.CITY'),
      text('state_name', 'COMMON_ADDRESS_BLOCK.STATE'),
      lookup('country', 'COMMON_ADDRESS_BLOCK.COUNTRY'),
      figure('mobile_number', 'COMMON_FIELDS.PHONE_NUMBER'),
    ],
    lines: ['user', ['city', 'mobile_number']],
    picture: ({ user_image_path: folder, user_image_name: file }) => (folder && file ? `${folder}/${file}` : undefined),
    ticks: true,
    create: false,
    empty: 'EVENTS.NO_CANDIDATES',
    fetch: ({ parent, query }) => inject(EventsService).getInviteMembersList(parent!._id, query),
  },
});

/** Invites members of an event's groups. */
@Component({
  selector: 'app-events-invite-members',
  imports: [ButtonComponent, PageheaderComponent, RecordListComponent, RecordUnreadComponent, TranslatePipe],
  template: `
    <app-pageheader pageName="EVENTS" [pageTitle]="titles()" [showPageHeaderItems]="false" />
    @if (record.error()) {
      <app-record-unread [failure]="record.error()" list="/events/events/list" (retried)="record.reload()" />
    } @else if (record.hasValue()) {
      <app-record-list
        [kind]="candidates"
        [parent]="record.value()"
        [(ticked)]="ticked"
        (tickedChange)="form.error.set('')"
      />
      <div class="card send above-tabs">
        @if (form.error()) {
          <p class="fault" role="alert">{{ form.error() | translate }}</p>
        }
        <div class="actions">
          <app-button label="COMMON_BUTTONS.BUTTON_INVITE" [disabled]="form.busy()" (buttonOnClick)="invite()" />
          <app-button label="COMMON_BUTTONS.BUTTON_CANCEL" primary="false" (buttonOnClick)="leave()" />
          <p class="seats">{{ 'EVENTS.SEATS_LEFT' | translate: { count: seatsLeft(record.value()) } }}</p>
        </div>
      </div>
    } @else {
      <div class="card skeleton" aria-busy="true"></div>
    }
  `,
  styleUrls: ['../../framework/views/record-page.scss', './event-page.scss'],
  host: { class: 'whole-form' },
})
export class EventsInviteMembersComponent {
  readonly id = input.required<string>();
  readonly #events = inject(EventsService);
  readonly #logger = inject(LoggerService);
  readonly #navigation = inject(PageNavigation);
  readonly #counts = inject(MenuCounts);
  readonly #screen = inject(Screen);

  protected readonly candidates = candidates;
  protected readonly seatsLeft = seatsLeft;
  protected readonly form = new FormStore();
  protected readonly ticked = signal<readonly (Partial<InviteCandidate> & { _id: number })[]>([]);
  protected readonly record = resource({
    params: this.id,
    loader: ({ params: id }) =>
      this.#events.get(id).catch((error: unknown) => {
        this.#logger.setLoggerError(SOURCE, 'getRecordById', error);
        throw error;
      }),
  });
  protected readonly titles = computed((): PageTitleItem[] => [
    this.record.hasValue() ? { value: this.record.value().event_name } : { key: 'COMMON_PAGE_TITLES.EVENTS' },
    { key: '', value: '-' },
    { key: 'COMMON_BUTTONS.BUTTON_INVITE_MEMBERS' },
  ]);

  constructor() {
    inject(Analytics).trackView('EVENTS_INVITEMEMBERS');
  }

  protected invite(): Promise<boolean> {
    const to = this.record.value()!;
    const people = this.ticked().map(({ _id, f_name = '', l_name = '' }) => ({ user_profile_id: _id, f_name, l_name }));
    const rules = [
      () => (people.length ? undefined : 'COMMON_VALIDATION_MESSAGES.VALID_ATLEAST_ONE_MEMBER_GROUP'),
      () => (isSeatLimitExceeded(to) ? fullText(to) : undefined),
    ];
    return this.form.submit({
      rules: this.#screen.isMobileWindow() ? rules.toReversed() : rules,
      send: () => this.#events.inviteMembersGroup(to, people),
      toast: 'COMMON_TOAST_MESSAGES.TOAST_SUCCESS_INVITE',
      announce: 'events',
      log: [SOURCE, 'inviteMembersGroup'],
      exit: () => {
        this.#counts.MenuCountSocketEvent(people, 'users');
        return this.leave();
      },
    });
  }

  protected leave(): Promise<void> {
    return this.#navigation.returnOr(`/events/events/${this.id()}/view`);
  }
}
