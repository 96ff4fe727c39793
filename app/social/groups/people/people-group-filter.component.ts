/*
 * Offers the enterprise's groups as radio buttons and hands the choice over through the address.
 * The `groupId` input decides which button is ticked at first, and both OK buttons navigate to the
 * directory with the chosen id. Ticking alone changes only a local signal, so leaving without OK
 * keeps the old filter.
 */
import { Component, inject, input, linkedSignal, resource } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatRadioModule } from '@angular/material/radio';
import { Router } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { EVERYONE_GROUP_NAME } from '../../../../domain/social/groups/group.ts';
import { LoggerService } from '../../../core/logger.ts';
import { PageheaderComponent } from '../../../framework/header/page-header.component.ts';
import { PeopleFilterService } from './people-filter-service.ts';

/** Chooses the group to which the people directory is narrowed. */
@Component({
  selector: 'app-people-group-filter',
  imports: [MatButtonModule, MatRadioModule, PageheaderComponent, TranslatePipe],
  template: `
    <app-pageheader pageName="PEOPLE" [pageTitle]="[{ key: 'PEOPLE.FILTER_BY_GROUP' }]">
      <button besideTitle matButton class="top" type="button" (click)="getval()">
        {{ 'COMMON_BUTTONS.BUTTON_OK' | translate }}
      </button>
    </app-pageheader>
    <div class="card">
      <mat-radio-group
        class="choices"
        [attr.aria-label]="'COMMON_PAGE_TITLES.GROUPS' | translate"
        [value]="chosen()"
        (change)="chosen.set($event.value)"
      >
        @for (group of resultGroups.value(); track group._id) {
          <mat-radio-button [value]="group._id">{{ group.group_name }}</mat-radio-button>
        }
      </mat-radio-group>
      <button matButton="filled" type="button" (click)="getval()">{{ 'COMMON_BUTTONS.BUTTON_OK' | translate }}</button>
    </div>
  `,
  styleUrl: '../../../framework/views/record-page.scss',
  styles: `
    :host {
      max-width: 560px;
    }
    mat-radio-group {
      display: grid;
      gap: 4px;
    }
    .top {
      margin-inline-start: auto;
    }
  `,
})
export class PeopleGroupFilterComponent {
  readonly groupId = input<string>();
  readonly #router = inject(Router);
  readonly #filters = inject(PeopleFilterService);
  readonly #logger = inject(LoggerService);

  /**
   * The input is text, so "12" becomes 12 to equal a group's id. A missing, empty or non-numeric
   * value ends as undefined and ticks nothing. A new input value replaces a choice not yet
   * confirmed.
   */
  protected readonly chosen = linkedSignal(() => Number(this.groupId()) || undefined);
  protected readonly resultGroups = resource({ loader: () => this.#privacyList() });

  protected getval(): void {
    // Merging keeps the other query parameters, and an undefined id drops `groupId` from the
    // address. The directory takes this page's place in the history, so Back does not return to
    // the filter.
    void this.#router.navigate(['/people/list'], {
      queryParams: { groupId: this.chosen() },
      queryParamsHandling: 'merge',
      replaceUrl: true,
    });
  }

  /**
   * Catches failures itself, because value() of a resource in its error state throws and would
   * break the template. A failed read is logged and leaves no groups to choose.
   */
  async #privacyList() {
    try {
      return (await this.#filters.getGroupsList()).filter(({ group_name }) => group_name !== EVERYONE_GROUP_NAME);
    } catch (error) {
      this.#logger.setLoggerError('PeopleGroupFilterComponent', 'privacyList', error);
      return [];
    }
  }
}
