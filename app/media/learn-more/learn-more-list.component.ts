import { Component, computed, inject, resource } from '@angular/core';
import { displayViewsEnum } from '../../../domain/constants/vocabulary.ts';
import { Analytics } from '../../core/analytics.ts';
import { EnterpriseLook } from '../../core/configuration/enterprise-look.ts';
import { InputComponent } from '../../framework/controls/input.component.ts';
import { PageheaderComponent } from '../../framework/header/page-header.component.ts';
import { RecordListComponent } from '../../framework/lists/record-list.component.ts';
import { learnMore, readingEnterprise } from './learn-more.ts';

/** What an enterprise tells about itself, as a table or as tiles. */
@Component({
  selector: 'app-learn-more-list',
  imports: [InputComponent, PageheaderComponent, RecordListComponent],
  template: `
    <app-pageheader pageName="LEARNMORE" [pageTitle]="titles" />
    <app-input
      type="search"
      label="NEW_VARIABLES.SEARCH_FOR"
      (valueChange)="list.state.ask({ search: $event.value })"
    />
    <app-record-list #list [kind]="kind" [view]="view()" [toolbar]="false" isPageBody />
  `,
  styles: `
    app-input {
      display: block;
      max-width: 480px;
      margin-bottom: var(--gap);
    }
  `,
})
export class LearnMoreListComponent {
  readonly #look = inject(EnterpriseLook);
  readonly #settings = resource({ loader: () => this.#look.getEnterpriseData(readingEnterprise()) });

  protected readonly kind = learnMore;
  protected readonly titles = [{ key: 'COMMON_FIELDS.ALL' }, { key: learnMore.title, showSubMenuDisplayName: true }];
  protected readonly view = computed(() =>
    this.#settings.hasValue() && ['Grid', 'GRID_VIEW'].includes(this.#settings.value().generalSettings.listType)
      ? displayViewsEnum.GRID_VIEW
      : displayViewsEnum.LIST_VIEW,
  );

  constructor() {
    inject(Analytics).trackView('LEARN_MORE');
  }
}
