import { Component, inject, resource } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { MatButtonModule } from '@angular/material/button';
import { Router, RouterLink } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { releaseNote } from '../../../domain/admin/releases/release-note.ts';
import { pageActionTypeEnum } from '../../../domain/constants/vocabulary.ts';
import { DatesService } from '../../core/dates/dates-service.ts';
import { SafeMarkupPipe } from '../../core/markup/safe-markup.ts';
import { RecordLookups } from '../../core/records/record-lookups.ts';
import { Collections } from '../../core/rest/collections.ts';
import { RightsService } from '../../core/rights/rights-service.ts';
import { Screen } from '../../core/screen.ts';
import { ButtonComponent } from '../../framework/controls/button.component.ts';
import { PageActionsComponent } from '../../framework/header/page-actions.component.ts';
import type { PageActionItem } from '../../framework/header/page-header-items.ts';
import { PageheaderComponent } from '../../framework/header/page-header.component.ts';
import { pathOf } from '../../framework/kinds/paths.ts';
import { releaseNotes } from './release-notes.ts';

const CREATE: PageActionItem = {
  actionName: 'CREATE',
  displayName: 'COMMON_BUTTONS.BUTTON_CREATE',
  actionType: pageActionTypeEnum.POPUP,
  redirectURL: '',
  queryParams: '',
  iconClass: 'fas fa-plus',
};

/** Every note of the enterprise, open, the newest first. */
@Component({
  selector: 'app-release-notes-list',
  imports: [
    ButtonComponent,
    MatButtonModule,
    PageActionsComponent,
    PageheaderComponent,
    RouterLink,
    SafeMarkupPipe,
    TranslatePipe,
  ],
  template: `
    <app-pageheader pageName="RELEASE_NOTES" [pageTitle]="[{ key: 'COMMON_PAGE_TITLES.RELEASE_NOTES' }]">
      @if (actions.length) {
        <button besideTitle class="create" matButton="filled" type="button" (click)="create()">
          {{ 'COMMON_BUTTONS.BUTTON_CREATE' | translate }}
        </button>
      }
    </app-pageheader>
    @if (notes.error()) {
      <div class="notice" role="alert">
        <p>{{ 'RECORDS.FAILED' | translate }}</p>
        <app-button label="LISTS.TRY_AGAIN" (buttonOnClick)="notes.reload()" />
      </div>
    } @else if (notes.value(); as list) {
      @for (note of list.rows; track note._id) {
        <article class="card">
          <details open>
            <summary>
              <h2>
                {{ 'COMMON_FIELDS.RELEASE' | translate }} {{ note.release_number }}
                <span>({{ dates.dbTimezoneFormat(note.createdAt) }})</span>
              </h2>
            </summary>
            <div class="note" [innerHTML]="note.release_note | safeMarkup"></div>
          </details>
          @if (mayEdit) {
            <a matButton [routerLink]="editPath(note._id)">{{ 'COMMON_BUTTONS.BUTTON_EDIT' | translate }}</a>
          }
        </article>
      } @empty {
        <p class="card">{{ 'COMMON_VALIDATION_MESSAGES.VALID_NO_RESULTS_FOUND' | translate }}</p>
      }
    } @else {
      <div class="card skeleton" aria-busy="true"></div>
    }
    <app-page-actions [isFabDisplay]="true" [actionsList]="actions" (selectedAction)="create()" />
  `,
  styleUrl: '../../framework/views/record-page.scss',
  styles: `
    article.card {
      grid-template-columns: minmax(0, 1fr);
      align-items: start;
    }
    article > * {
      grid-area: 1 / 1;
    }
    article > a {
      justify-self: end;
      margin-top: 2px;
    }
    summary {
      padding-inline-end: 96px;
      cursor: pointer;
    }
    h2 {
      display: inline;
      margin-inline-start: 4px;
    }
    h2 span {
      color: var(--muted-text-color);
      font-weight: 400;
    }
    .note {
      margin-top: 12px;
      overflow-wrap: anywhere;
    }
    @media (max-width: 767px) {
      .create {
        display: none;
      }
    }
  `,
})
export class ReleaseNotesListComponent {
  readonly #router = inject(Router);
  readonly #rights = inject(RightsService);
  readonly #notes = inject(Collections).of(releaseNote);
  readonly #enterpriseId = inject(RecordLookups).getSelcetedEnterpriseObj().enterprise_id;
  protected readonly dates = inject(DatesService);
  protected readonly mayEdit = this.#rights.can('RELEASE_NOTES', 'EDIT');
  protected readonly actions = this.#rights.can('RELEASE_NOTES', 'CREATE') ? [CREATE] : [];
  protected readonly notes = resource({
    loader: () => this.#notes.list([['enterprise.enterprise_id', this.#enterpriseId]], true),
  });
  protected readonly editPath = (id: number) => pathOf(releaseNotes, 'edit', id);

  constructor() {
    inject(Screen)
      .turnedTo.pipe(takeUntilDestroyed())
      .subscribe(() => this.notes.reload());
  }

  protected create(): void {
    void this.#router.navigateByUrl(pathOf(releaseNotes, 'create'));
  }
}
