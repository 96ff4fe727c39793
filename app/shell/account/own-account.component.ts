import { Component, computed, contentChildren, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { PageKind } from '../../../domain/constants/pages.ts';
import { UnsavedInput } from '../../core/navigation/unsaved-input.ts';
import { InputComponent } from '../../framework/controls/input.component.ts';
import { PageheaderComponent } from '../../framework/header/page-header.component.ts';

/** The account's details, with a short form to change them. */
@Component({
  selector: 'app-own-account',
  imports: [PageheaderComponent, TranslatePipe],
  template: `
    <app-pageheader [pageName]="page()" [pageTitle]="title()" />
    <div class="sheet">
      <dl>
        @for (fact of facts(); track fact.label) {
          <div>
            <dt>{{ fact.label | translate }}</dt>
            <dd>{{ fact.text || '–' }}</dd>
          </div>
        }
      </dl>
      <ng-content />
    </div>
  `,
  styles: `
    :host {
      display: block;
      max-width: 512px;
      margin-inline: auto;
    }
    .sheet {
      margin: var(--gap);
      padding: 24px;
      border-radius: var(--surface-radius);
      background: var(--surface-color);
      border: 1px solid var(--line-color);
    }
    dl {
      display: grid;
      grid-template-columns: repeat(auto-fit, minmax(min(100%, 7.5rem), 1fr));
      gap: 16px;
      margin: 0 0 24px;
    }
    dt {
      color: var(--muted-text-color);
      font-size: 0.8125rem;
    }
    dd {
      margin: 0;
      font-weight: 600;
      overflow-wrap: anywhere;
    }
  `,
  host: { class: 'whole-form' },
})
export class OwnAccountComponent {
  readonly page = input.required<PageKind>();
  readonly facts = input.required<readonly { readonly label: string; readonly text?: string }[]>();
  protected readonly title = computed(() => [
    { key: `COMMON_PAGE_TITLES.${this.page()}` },
    { key: '', value: '-' },
    { key: 'COMMON_BUTTONS.BUTTON_EDIT' },
  ]);
  protected readonly inputs = contentChildren(InputComponent, { descendants: true });

  constructor() {
    // Browsers fill in the current password by themselves.
    inject(UnsavedInput).watch(() =>
      this.inputs().some(({ value, autocomplete }) => value && autocomplete() !== 'current-password'),
    );
  }
}
