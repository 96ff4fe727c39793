import { Component, computed, inject, input, model, type OnInit, signal, viewChild } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { administers } from '../../../../domain/admin/users/administrators.ts';
import type { AudienceEntry } from '../../../../domain/social/posts/post.ts';
import { LoggerService } from '../../../core/logger.ts';
import { RecordLookups } from '../../../core/records/record-lookups.ts';
import { session } from '../../../core/session/session.ts';
import { DropdownMultiselectV2Component } from '../../../framework/controls/dropdown-multiselect-v2.component.ts';
import { DropdownSearchComponent } from '../../../framework/controls/dropdown-search.component.ts';
import type { FieldControl } from '../../../framework/controls/field-control.ts';
import type { Option } from '../../../framework/controls/option.ts';
import { PublishedPages } from '../../../framework/header/published-pages.ts';
import { PostReader } from '../post-reader.ts';
import { PostService, type GroupOption } from '../post-service.ts';

export const audienceOf = (groups: readonly GroupOption[]): AudienceEntry[] =>
  groups.map(({ _id, group_name, enterprise }) => ({ group_id: _id, group_name, enterprise }));

/** Chooses the groups that a post goes to, and for administrators the enterprises whose groups are offered. */
@Component({
  selector: 'app-audience-picker',
  imports: [DropdownMultiselectV2Component, DropdownSearchComponent, TranslatePipe],
  template: `
    @if (hasChildren() && isMultiSelectEnabled() !== undefined) {
      <app-dropdown-multiselect-v2
        label="COMMON_FIELDS.PARENT_AND_CHILD_ENTERPRISE"
        [options]="childEnterpriseNames()"
        [selectedOptions]="childEnterprise()"
        (searchValueChange)="getAllChildEnterprises($event)"
        (valueChange)="changeChildEnterprise($event.value)"
      />
    }
    @if (isMultiSelectEnabled()) {
      <app-dropdown-multiselect-v2
        #groups
        label="POSTS.POST_AUDIENCE"
        mandatory
        [note]="note()"
        (focusin)="retry()"
        [options]="groupNameOptions()"
        [selectedOptions]="multipleGroups()"
        (searchValueChange)="getGroupName($event)"
        (valueChange)="multipleGroups.set($event.value)"
      />
    } @else if (isMultiSelectEnabled() === false) {
      <app-dropdown-search
        #groups
        label="POSTS.POST_AUDIENCE"
        mandatory
        [note]="note()"
        (focusin)="retry()"
        [options]="groupNameOptions()"
        [defaultValue]="defaultGroupName()"
        (searchValueChange)="getGroupName($event)"
        (selectedOption)="multipleGroups.set($event ? [$event] : [])"
      />
    }
    @if (isForGuests()) {
      <small role="status">{{ 'POSTS.READ_BY_GUESTS' | translate }}</small>
    }
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      gap: 12px;
      min-height: 48px;
    }
    small {
      color: var(--muted-text-color);
    }
    /* An open list never covers the button that publishes. */
    :is(app-dropdown-multiselect-v2, app-dropdown-search):has([aria-expanded='true']) {
      margin-bottom: calc(var(--list-height, 0px) + 8px);
    }
  `,
  host: { '[class.awaited]': 'isMultiSelectEnabled() === undefined' },
})
export class AudiencePickerComponent implements OnInit {
  readonly #posts = inject(PostService);
  readonly #lookups = inject(RecordLookups);
  readonly #pages = inject(PublishedPages);
  readonly #reader = inject(PostReader);
  readonly #logger = inject(LoggerService);
  readonly multipleGroups = model<readonly GroupOption[]>([]);
  /** The id of the group from whose page the post is written. Elsewhere everybody chooses the audience anew. */
  readonly preselected = input<number>();

  protected readonly control = viewChild<FieldControl<unknown>>('groups');
  protected readonly isMultiSelectEnabled = signal<boolean | undefined>(undefined);
  protected readonly groupNameOptions = signal<readonly GroupOption[]>([]);
  /** What stands in place of groups that could not be read. */
  protected readonly note = signal('');
  protected readonly defaultGroupName = computed(() => this.multipleGroups()[0]?.NAME ?? '');
  protected readonly isForGuests = computed(() =>
    this.groupNameOptions().some(
      ({ ID, is_for_guests }) => is_for_guests && this.multipleGroups().some((one) => one.ID === ID),
    ),
  );
  protected readonly childEnterpriseNames = signal<readonly Option[]>([]);
  protected readonly childEnterprise = signal<readonly Option[]>([]);
  protected readonly hasChildren = signal(false);
  #asked = 0;

  async ngOnInit(): Promise<void> {
    const mayChoose =
      this.#reader.allowChildEnterprise && (administers(this.#reader.role) || session.enterpriseId === 0);
    const [page] = await Promise.all([
      this.#pages.of('POST'),
      this.getGroupName(''),
      mayChoose && this.getAllChildEnterprises(''),
    ]);
    this.isMultiSelectEnabled.set(page?.module_settings['is_groups_multi_select_enabled'] === true);
    if (this.multipleGroups().length) return;
    const wanted = this.groupNameOptions().find(({ _id }) => _id === this.preselected());
    if (wanted) this.multipleGroups.set([wanted]);
  }

  isValid(): boolean {
    return this.control()?.isValid() === true;
  }

  protected retry(): void {
    if (this.note()) void this.getGroupName('');
  }

  protected async getGroupName(search: string): Promise<void> {
    const asked = ++this.#asked;
    const ids = this.childEnterprise().map(({ ID }) => Number(ID));
    try {
      const options = await this.#posts.getGroupNames(
        this.#reader.enterpriseId,
        search,
        ids.length ? JSON.stringify(ids) : '',
      );
      // The control searches in what it is given, and lists all of it again after a choice.
      const others = search ? this.groupNameOptions().filter((one) => !options.some(({ ID }) => ID === one.ID)) : [];
      if (asked !== this.#asked) return;
      this.groupNameOptions.set([...others, ...options]);
      this.note.set('');
    } catch (error) {
      if (asked === this.#asked) this.note.set('COMMON_FIELDS.NOT_LOADED');
      this.#logger.setLoggerError('AudiencePickerComponent', 'getGroupName', error);
    }
  }

  protected async getAllChildEnterprises(search: string): Promise<void> {
    try {
      const options = await this.#lookups.getChildEnterprises(this.#reader.enterpriseId, search, false);
      this.childEnterpriseNames.set(options);
      if (options.length > 1) this.hasChildren.set(true);
    } catch (error) {
      this.#logger.setLoggerError('AudiencePickerComponent', 'getAllChildEnterprises', error);
    }
  }

  protected changeChildEnterprise(chosen: readonly Option[]): Promise<void> {
    this.childEnterprise.set(chosen);
    this.multipleGroups.set([]);
    this.groupNameOptions.set([]);
    return this.getGroupName('');
  }
}
