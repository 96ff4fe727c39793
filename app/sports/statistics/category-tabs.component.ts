import { Component, input, model } from '@angular/core';
import { MatTabsModule } from '@angular/material/tabs';
import { TranslatePipe } from '@ngx-translate/core';
import type { StatCategory } from '../../../domain/sports/statistics/sport-figures.ts';

/** A sport's categories above what they show. One table has no tabs. */
@Component({
  selector: 'app-category-tabs',
  imports: [MatTabsModule, TranslatePipe],
  template: `
    @if (categories().length > 1) {
      <nav
        mat-tab-nav-bar
        [mat-stretch-tabs]="false"
        [tabPanel]="panel"
        [attr.aria-label]="'SPORTS_STATS.CATEGORIES' | translate"
      >
        @for (category of categories(); track category) {
          <a mat-tab-link [active]="category === selected()" (click)="selected.set(category)">
            {{ 'SPORTS_STATS.' + category | translate }}
            @if (changed().includes(category)) {
              <i class="fas fa-circle" role="img" [attr.aria-label]="'SPORTS_STATS.UNSAVED' | translate"></i>
            }
          </a>
        }
      </nav>
    }
    <mat-tab-nav-panel #panel [attr.role]="categories().length > 1 ? 'tabpanel' : 'none'"
      ><ng-content
    /></mat-tab-nav-panel>
  `,
  styles: `
    :host,
    mat-tab-nav-panel {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      gap: 12px;
    }
    a {
      min-width: 0;
      padding-inline: 14px;
    }
    i {
      margin-inline-start: 6px;
      font-size: 0.5rem;
    }
  `,
})
export class CategoryTabsComponent {
  readonly categories = input.required<readonly StatCategory[]>();
  readonly selected = model.required<StatCategory>();
  /** Marked as holding figures that are not stored yet. */
  readonly changed = input<readonly StatCategory[]>([]);
}
