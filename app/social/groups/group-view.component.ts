import { Component, computed, effect, inject, input, type OnInit, signal, untracked } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { MatButtonModule } from '@angular/material/button';
import { ActivatedRoute } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { filter, merge, skip } from 'rxjs';
import { isActiveGroup, isPublicGroup } from '../../../domain/social/groups/group.ts';
import { Analytics } from '../../core/analytics.ts';
import { DangerDirective } from '../../core/dialogs/danger.directive.ts';
import { PageNavigation } from '../../core/navigation/page-navigation.ts';
import { LookupNames } from '../../core/configuration/lookup-names.ts';
import { Screen } from '../../core/screen.ts';
import { TextForms } from '../../core/texts/text-forms.ts';
import { RecordActions } from '../../framework/actions/record-actions.ts';
import { FormLayoutComponent } from '../../framework/forms/form-layout.component.ts';
import { FormStore } from '../../framework/forms/form-store.ts';
import type { PageTitleItem } from '../../framework/header/page-header-items.ts';
import { FormFields } from '../../framework/kinds/form-fields.ts';
import { PageContexts } from '../../framework/kinds/page-context.ts';
import { RecordListComponent } from '../../framework/lists/record-list.component.ts';
import { AvatarComponent } from '../../framework/table/avatar.component.ts';
import { RecordHeaderComponent } from '../../framework/views/record-header.component.ts';
import { RecordUnreadComponent } from '../../framework/views/record-unread.component.ts';
import { groupMembers } from './group-members.ts';
import { groupOfRoute } from './group-of-route.ts';
import { groups, pictureOf, standingKey } from './groups.ts';
import { NotificationService } from '../../notifications/index.ts';
import { ReadMoreComponent } from '../../framework/views/read-more.component.ts';

/** On a phone these stand in the sheet only. */
const SELDOM = ['EDIT', 'ACTIVATE', 'INACTIVATE', 'leaveGroup', 'DELETE'];

/** One group with its members by status. On a phone its long texts are cut, and its rarer actions stand in a sheet. */
@Component({
  selector: 'app-group-view',
  imports: [
    AvatarComponent,
    DangerDirective,
    FormLayoutComponent,
    MatButtonModule,
    RecordHeaderComponent,
    ReadMoreComponent,
    RecordListComponent,
    RecordUnreadComponent,
    TranslatePipe,
  ],
  providers: [RecordActions],
  templateUrl: './group-view.component.html',
  styleUrls: ['../../framework/views/record-page.scss', './group-view.component.scss'],
})
export class GroupViewComponent implements OnInit {
  readonly id = input.required<string>();
  readonly #route = inject(ActivatedRoute);
  readonly #analytics = inject(Analytics);
  readonly #names = inject(TextForms);
  protected readonly lookups = inject(LookupNames);
  protected readonly actions = inject(RecordActions);
  protected readonly isPhone = inject(Screen).phoneWindow;

  protected readonly members = groupMembers;
  protected readonly context = inject(PageContexts).of(groups, this.#route);
  protected readonly group = groupOfRoute(this.id, 'GroupViewComponent');
  protected readonly viewdata = computed(() => (this.group.hasValue() ? this.group.value() : undefined));
  protected readonly error = signal('');
  protected readonly titles = computed((): PageTitleItem[] => [
    { key: groups.title },
    { key: '', value: '-' },
    { value: this.viewdata()?.group_name ?? '' },
  ]);
  protected readonly facts = computed(() => {
    const group = this.viewdata();
    return (
      group && {
        picture: pictureOf(group),
        isActive: isActiveGroup(group),
        typeIcon: isPublicGroup(group) ? 'globe' : 'lock',
        standing: standingKey(group, this.context.me),
        organizer: this.#names.changeUserNameFormat(group.organizer),
        coordinators: (group.coordinators ?? []).map((one) => this.#names.changeUserNameFormat(one)).join('; '),
      }
    );
  });

  protected readonly offers = computed(() => {
    const group = this.viewdata();
    return group ? this.actions.offered('view', group) : [];
  });
  protected readonly edit = computed(() => this.offers().find(({ name }) => name === 'EDIT'));
  protected readonly often = computed(() => this.offers().filter(({ name }) => !SELDOM.includes(name)));
  protected readonly seldom = computed(() =>
    this.offers().filter((offer) => SELDOM.includes(offer.name) && offer !== this.edit()),
  );

  protected readonly attributes = inject(FormFields)
    .layout(groups, 'view')
    .filter(({ name }) => name === 'attributes');
  protected readonly form: FormStore = new FormStore({}, () => ({ ...this.context, mode: 'view' }));

  constructor() {
    this.actions.attach({
      context: () => this.context,
      changed: () => this.group.reload(),
      showError: (line) => this.error.set(line),
    });
    // The member list's changes.
    const changes = inject(PageNavigation).currentEvent.pipe(
      skip(1),
      filter((changed) => changed === groups.module),
    );
    merge(changes, inject(NotificationService).changesOf('GROUP'))
      .pipe(
        // The group's own actions say themselves whether it is still there to be read.
        filter(() => !this.actions.isBusy()),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.group.reload());
    effect(() => {
      const group = this.viewdata();
      if (group) untracked(() => this.form.load({ ...group }));
    });
  }

  ngOnInit(): void {
    if (this.isPhone()) this.#analytics.trackView('GROUPS_MOBILEVIEW');
  }
}
