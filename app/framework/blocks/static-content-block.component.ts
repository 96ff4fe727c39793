import { Component, computed, input, output } from '@angular/core';
import { nameIn, type TextByLanguage } from '../../../domain/admin/tenants/custom-screen-content.ts';
import { SafeMarkupPipe } from '../../core/markup/safe-markup.ts';
import { session } from '../../core/session/session.ts';

/** A block of an enterprise's own texts. Its name has one form for each language or one for all. */
export interface StaticContentBlock {
  readonly block_id?: number;
  readonly block_name: TextByLanguage | string;
  readonly block_description: string;
  /** The block is open. */
  readonly status?: boolean;
}

/** A card that opens and closes with a tap on its name. */
@Component({
  selector: 'app-static-content-block',
  imports: [SafeMarkupPipe],
  template: `
    <h2>
      <button
        type="button"
        [attr.aria-expanded]="block().status === true"
        (click)="handleTab1.emit(block().status === true)"
      >
        {{ name() }}
        <i class="fas fa-chevron-{{ block().status ? 'up' : 'down' }}" aria-hidden="true"></i>
      </button>
    </h2>
    @if (block().status) {
      <div [innerHTML]="block().block_description | safeMarkup"></div>
    }
  `,
  styles: `
    :host {
      display: block;
      border: 1px solid var(--line-color);
      border-radius: 12px;
      background: var(--surface-color);
    }
    h2 {
      font-size: 1rem;
    }
    button {
      display: flex;
      align-items: center;
      justify-content: space-between;
      gap: 12px;
      width: 100%;
      min-height: 52px;
      padding: 12px 16px;
      border: 0;
      border-radius: 12px;
      background: none;
      color: inherit;
      font-weight: 600;
      text-align: start;
      cursor: pointer;
    }
    .fas {
      color: var(--muted-text-color);
    }
    div {
      padding: 0 16px 16px;
      overflow-wrap: anywhere;
    }
    div ::ng-deep ul {
      margin: 0;
      padding-inline-start: 20px;
    }
  `,
})
export class StaticContentBlockComponent {
  readonly block = input.required<StaticContentBlock>();
  /** The name was tapped; says whether the block is open so far. */
  readonly handleTab1 = output<boolean>();

  protected readonly name = computed(() => nameIn(this.block().block_name, session.language));
}
