import { Component, computed, effect, inject, input, resource, signal, untracked, viewChild } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { filter, interval, map, mergeWith, skip } from 'rxjs';
import { isFree, isOpenEvent, isSeatLimitExceeded } from '../../../domain/events/event-rules.ts';
import type { Event } from '../../../domain/events/event.ts';
import { seesAllMembers } from '../../../domain/events/member-rules.ts';
import { PaymentGateway } from '../../commerce/index.ts';
import { Analytics } from '../../core/analytics.ts';
import { DangerDirective } from '../../core/dialogs/danger.directive.ts';
import { LoggerService } from '../../core/logger.ts';
import { PageNavigation } from '../../core/navigation/page-navigation.ts';
import { EventHandOver } from '../../core/records/event-hand-over.ts';
import { Screen } from '../../core/screen.ts';
import type { Offer } from '../../framework/actions/offers.ts';
import { RecordActions } from '../../framework/actions/record-actions.ts';
import { ButtonComponent } from '../../framework/controls/button.component.ts';
import { FormLayoutComponent } from '../../framework/forms/form-layout.component.ts';
import { FormStore } from '../../framework/forms/form-store.ts';
import { isField, type Layout } from '../../framework/forms/layout.ts';
import type { PageTitleItem } from '../../framework/header/page-header-items.ts';
import { FormFields } from '../../framework/kinds/form-fields.ts';
import { PageContexts } from '../../framework/kinds/page-context.ts';
import { RecordListComponent } from '../../framework/lists/record-list.component.ts';
import { RecordHeaderComponent } from '../../framework/views/record-header.component.ts';
import { RecordHistoryComponent } from '../../framework/views/record-history.component.ts';
import { RecordUnreadComponent } from '../../framework/views/record-unread.component.ts';
import { ownActions } from '../event-actions.ts';
import { NotificationService } from '../../notifications/index.ts';
import { EventsService } from '../events-service.ts';
import { events } from '../events.ts';
import { eventMembers, tabOf } from './event-members.ts';
import { EventSummaryComponent } from './event-summary.component.ts';

const CLOCK_MS = 15_000;
const REGISTERING = ['REQUEST', 'PAID_REQUEST'];
const WISHES = { ACTIVE: ['ACCEPT', 'PAY'], REQUESTED: REGISTERING };
const FORM_SECTIONS = ['EVENTS.PEOPLE', 'EVENTS.WHEN', 'EVENTS.SEATS_AND_FEE'];
const DECLINING = ['REJECT', 'RECONSIDER', 'WITHDRAW', 'GIVE_UP'];

/** The form's own headings would each stand above one or two values here, so these come first, without any. */
function detailsOf(layout: Layout): Layout {
  const isBrief = ({ section }: Layout[number]) => FORM_SECTIONS.includes(section ?? '');
  return [
    ...layout
      .filter((entry) => isField(entry) && (!entry.section || isBrief(entry)))
      .map((entry) => ({ ...entry, section: undefined })),
    ...layout.filter((entry) => !isField(entry) || (entry.section && !isBrief(entry))),
  ];
}

/** One event with its registrations, at its address for wide windows and at the one for phones. */
@Component({
  selector: 'app-event-view',
  imports: [
    ButtonComponent,
    DangerDirective,
    EventSummaryComponent,
    FormLayoutComponent,
    RecordHeaderComponent,
    RecordHistoryComponent,
    RecordListComponent,
    RecordUnreadComponent,
    TranslatePipe,
  ],
  providers: [RecordActions],
  templateUrl: './event-view.component.html',
  styleUrls: ['../../framework/views/record-page.scss', './event-page.scss'],
})
export class EventViewComponent {
  readonly id = input.required<string>();
  readonly #route = inject(ActivatedRoute);
  readonly #events = inject(EventsService);
  readonly #logger = inject(LoggerService);
  readonly #isPhonePage = this.#route.snapshot.data['isPhonePage'] === true;

  protected readonly actions = inject(RecordActions);
  protected readonly isPhone = inject(Screen).phoneWindow;
  protected readonly context = inject(PageContexts).of(events, this.#route);
  protected readonly layout = detailsOf(inject(FormFields).layout(events, 'view'));
  protected readonly list = viewChild(RecordListComponent);
  protected readonly error = signal('');
  /** An event starts and ends while its page is open. */
  protected readonly now = toSignal(interval(CLOCK_MS).pipe(map(() => new Date())), { initialValue: new Date() });

  protected readonly record = resource({
    params: this.id,
    loader: async ({ params: id }) => {
      try {
        const event = await this.#events.get(id);
        this.form.load({ ...event });
        return event;
      } catch (error) {
        this.#logger.setLoggerError('EventViewComponent', 'getRecordById', error);
        throw error;
      }
    },
  });
  protected readonly event = computed(() => (this.record.hasValue() ? this.record.value() : undefined));
  protected readonly form: FormStore = new FormStore({}, () => ({
    enterprise: this.event()?.enterprise ?? this.context.enterprise,
    mode: 'view',
    record: this.event() && { ...this.event() },
  }));
  protected readonly titles: PageTitleItem[] = [
    { key: 'COMMON_PAGE_TITLES.EVENT' },
    { key: '', value: '-' },
    { key: 'COMMON_BUTTONS.BUTTON_VIEW' },
  ];

  readonly #offers = computed(() => {
    const event = this.event();
    this.now();
    return event ? this.actions.offered('view', event) : [];
  });
  protected readonly edit = computed(() => this.#offers().find(({ name }) => name === 'EDIT'));
  /** On phones the rest is in the sheet. */
  protected readonly buttons = computed(() =>
    this.#offers().filter(({ name }) => (this.isPhone() ? name in ownActions || name === 'INVITE' : name !== 'EDIT')),
  );

  protected readonly seesAll = computed(() => {
    const event = this.event();
    return !!event && seesAllMembers(event, event.eventRegistrationData, this.context);
  });
  readonly #isOpen = computed(() => !!this.event() && isOpenEvent(this.event()!, this.now()));
  readonly #hasFee = computed(() => !!this.event() && !isFree(this.event()!));
  protected readonly showsMembers = computed(() => this.seesAll() || !!this.event()?.eventRegistrationData);
  protected readonly members = computed(() => eventMembers(this.seesAll(), this.#isOpen(), this.#hasFee()));

  constructor() {
    if (this.#isPhonePage) inject(Analytics).trackView('EVENTS_MOBILEVIEW');
    void inject(PaymentGateway).result();
    this.actions.attach({
      context: () => this.context,
      changed: () => this.record.reload(),
      showError: (line) => this.error.set(line),
    });
    // The stream starts with what was announced last.
    inject(PageNavigation)
      .currentEvent.pipe(
        skip(1),
        filter((module) => module === events.module),
        mergeWith(inject(NotificationService).changesOf('EVENTS', () => this.event()?._id)),
        // The event's own actions say themselves whether it is still there to be read.
        filter(() => !this.actions.isBusy()),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.record.reload());

    const wish = inject(EventHandOver).take();
    const granting = effect(() => {
      const event = this.event();
      if (!event) return;
      granting.destroy();
      const offer = wish && untracked(this.#offers).find(({ name }) => WISHES[wish.status].includes(name));
      if (offer) untracked(() => void this.actions.perform(offer, event));
    });
    // Who sees only their own registration is shown the tab that has it.
    effect(() => {
      const [list, own] = [this.list(), this.#ownStatus()];
      if (list && own && tabOf(own) !== untracked(list.state.question).tab)
        untracked(() => void list.state.openTab(tabOf(own)));
    });
  }

  readonly #ownStatus = computed(() => {
    const status = this.event()?.eventRegistrationData?.registration_status_field;
    return this.seesAll() && status !== 'is_active' ? undefined : status;
  });

  protected isMain({ name }: Offer, place: number): boolean {
    return place === 0 && name in ownActions && !DECLINING.includes(name);
  }
  protected isDisabled({ name }: Offer, event: Event): boolean {
    return this.actions.isWaiting(event) || (REGISTERING.includes(name) && isSeatLimitExceeded(event));
  }
}
