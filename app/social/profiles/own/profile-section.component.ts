/*
 * Shows one section of a profile as an expansion panel whose content loads late. Opening the panel
 * sets `wasOpened`, which gives the `list` resource its key, and the loader registered under that
 * key in `PROFILE_LISTS` brings the component that the template then renders with `data`. The
 * header counts come straight from the profile, so they show before the panel is opened. The
 * buttons below the list depend on `isOwn`, and the one for creating also on a right.
 */
import { NgComponentOutlet } from '@angular/common';
import { Component, computed, inject, input, output, resource, signal } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatExpansionModule } from '@angular/material/expansion';
import { RouterLink } from '@angular/router';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import type { ShownProfile } from '../../../../domain/admin/users/user-profile.ts';
import type { PageKind } from '../../../../domain/constants/pages.ts';
import { SECTION_ROWS, type ProfileSection } from '../../../../domain/social/profiles/profile-sections.ts';
import { RightsService } from '../../../core/rights/rights-service.ts';
import { PROFILE_LISTS, type ProfileListData } from '../../../core/users/profile-lists.ts';

/** One kind of a person's activity: its counts, and once opened, the list that its area brings. */
@Component({
  selector: 'app-profile-section',
  imports: [MatButtonModule, MatExpansionModule, NgComponentOutlet, RouterLink, TranslatePipe],
  template: `
    <mat-expansion-panel (opened)="wasOpened.set(true)">
      <mat-expansion-panel-header>
        <span class="heading">
          <b>{{ section().title | translate }}</b>
          @if (counts()) {
            <span> ({{ counts() }})</span>
          }
        </span>
      </mat-expansion-panel-header>
      @if (list.error()) {
        <p role="alert">{{ 'FORMS.PART_FAILED' | translate }}</p>
      } @else if (list.value(); as list) {
        <ng-container *ngComponentOutlet="list; inputs: { data: data() }" />
      }
      @if (create() || more()) {
        <div class="buttons">
          @if (create(); as create) {
            <a matButton="outlined" [routerLink]="create.path">
              <i class="fas fa-plus" aria-hidden="true"></i> {{ create.label | translate }}
            </a>
          }
          @if (more(); as path) {
            <button matButton type="button" (click)="seeMore.emit(path)">
              {{ 'MY_PROFILE.SEE_MORE' | translate }}
            </button>
          }
        </div>
      }
    </mat-expansion-panel>
  `,
  styleUrl: './profile-section.scss',
})
export class ProfileSectionComponent {
  readonly section = input.required<ProfileSection & { readonly page: PageKind }>();
  readonly profile = input.required<ShownProfile>();
  readonly isOwn = input.required<boolean>();
  /**
   * Only hands over the path; going there is left to the parent.
   */
  readonly seeMore = output<string>();
  readonly #lists = inject(PROFILE_LISTS);
  readonly #rights = inject(RightsService);
  readonly #texts = inject(TranslateService);

  /**
   * Never set back, so closing and reopening the panel keeps the loaded list.
   */
  protected readonly wasOpened = signal(false);
  protected readonly list = resource({
    // Undefined params keep the resource idle: no loader runs before the first opening.
    params: () => (this.wasOpened() ? this.section().key : undefined),
    // A key without a registered list gives undefined, and the panel then shows neither list nor
    // error.
    loader: async ({ params: key }) => this.#lists[key]?.(),
  });
  /** Stays the same object when the profile is read again, so that the list doesn't start over. */
  protected readonly data = computed(
    (): ProfileListData => ({
      userId: this.profile()._id,
      enterpriseId: this.profile().enterprise.enterprise_id,
      draft: this.section().key === 'DRAFTS',
      scroll: false,
    }),
    { equal: (a, b) => a.userId === b.userId && a.draft === b.draft },
  );
  /**
   * Drops undefined counts but keeps 0, and an empty label leaves the bare number: `[['A', 0],
   * ['B', undefined], ['', 5]]` becomes `A: 0; 5`, with A translated.
   */
  protected readonly counts = computed(() =>
    (this.section().counts?.(this.profile()) ?? [])
      .filter(([, count]) => count !== undefined)
      .map(([label, count]) => (label ? `${this.#texts.instant(label)}:\u00a0${count}` : count))
      .join('; '),
  );
  protected readonly create = computed(() => {
    const { create, page } = this.section();
    // The right is asked on the page that `create` names, or else on the section's own.
    if (!create || !this.isOwn() || !this.#rights.can(create.page ?? page, 'CREATE')) return undefined;
    // For enterprise 12, `/x/:enterpriseId/new` becomes `/x/12/new`.
    const path = create.path.replace(':enterpriseId', String(this.data().enterpriseId));
    return { path, label: create.label ?? 'COMMON_BUTTONS.BUTTON_CREATE' };
  });
  protected readonly more = computed(() => {
    const { more } = this.section();
    // Exactly `SECTION_ROWS` entries give no button; one more does. A section without `more`
    // counts as 0.
    return this.isOwn() && (more?.total(this.profile()) ?? 0) > SECTION_ROWS ? more!.path : undefined;
  });
}
