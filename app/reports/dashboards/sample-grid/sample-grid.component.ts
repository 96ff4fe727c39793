/*
 * Lets somebody try the widget grid with coloured boxes that live in memory. The signal `widgets`
 * holds the current list: `items` derives from it what the grid draws, and moves and deletions
 * replace it with a new list. The samples themselves stay unchanged, so starting over just sets
 * them again. Two toggles switch editing and swapping, and the delete buttons are there only while
 * editing.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatSlideToggle } from '@angular/material/slide-toggle';
import { positionOf, type GridPosition } from '../../../../domain/reports/dashboards/dashboard.ts';
import { Dialogs } from '../../../core/dialogs/dialogs.ts';
import { PageheaderComponent } from '../../../framework/header/page-header.component.ts';
import { WidgetGridComponent } from '../../../framework/widget-grid/widget-grid.component.ts';

interface SampleWidget {
  /**
   * Must be unique in the list, since the grid gets it as the key and `move` finds a box by it.
   */
  readonly text: string;
  readonly color: string;
  readonly position: GridPosition;
}

/**
 * The boxes don't overlap: Plum fills columns 4 to 7 of row 0, with Brick (4 and 5) and Moss (6
 * and 7) side by side below it in row 1.
 */
const SAMPLES: readonly SampleWidget[] = [
  { text: 'Ocean', color: '#2f62ad', position: { x: 0, y: 0, cols: 2, rows: 2 } },
  { text: 'Forest', color: '#1f7a6d', position: { x: 2, y: 0, cols: 2, rows: 2 } },
  { text: 'Plum', color: '#8a4fa3', position: { x: 4, y: 0, cols: 4, rows: 1 } },
  { text: 'Brick', color: '#b0482f', position: { x: 4, y: 1, cols: 2, rows: 1 } },
  { text: 'Moss', color: '#4c6f24', position: { x: 6, y: 1, cols: 2, rows: 1 } },
  { text: 'Berry', color: '#a13d68', position: { x: 0, y: 2, cols: 3, rows: 2 } },
];

/** Coloured widgets to try the grid with. Nothing is stored, and the texts are English only. */
@Component({
  selector: 'app-sample-grid',
  imports: [MatButtonModule, MatSlideToggle, PageheaderComponent, WidgetGridComponent],
  template: `
    <app-pageheader [pageTitle]="[{ value: 'Widget grid' }]" />
    <div class="tools">
      <mat-slide-toggle [checked]="editable()" (change)="editable.set($event.checked)">Edit</mat-slide-toggle>
      <mat-slide-toggle [checked]="swapWidgets()" (change)="swapWidgets.set($event.checked)"
        >Swap widgets</mat-slide-toggle
      >
      <button matIconButton type="button" aria-label="Start over" title="Start over" (click)="widgets.set(samples)">
        <i class="fas fa-rotate-left" aria-hidden="true"></i>
      </button>
    </div>
    <app-widget-grid
      #grid
      [items]="items()"
      [columns]="10"
      [editable]="editable()"
      [swaps]="swapWidgets()"
      (itemChange)="move($event.text, $event)"
    >
      <ng-template let-item let-index="index">
        <div class="box" [style.background]="item.color">
          {{ item.text }}
          @if (editable()) {
            <button
              matIconButton
              type="button"
              [attr.aria-label]="'Delete ' + item.text"
              (click)="askDeleteWidget(index)"
            >
              <i class="fas fa-trash-can" aria-hidden="true"></i>
            </button>
          }
        </div>
      </ng-template>
    </app-widget-grid>
  `,
  styles: `
    .tools {
      display: flex;
      align-items: center;
      gap: var(--gap);
      padding: 0 12px 12px;
    }
    .box {
      --mat-icon-button-icon-color: white;
      display: flex;
      align-items: center;
      justify-content: center;
      height: 100%;
      color: white;
      font-weight: 600;

      &:has(button) {
        box-sizing: border-box;
        padding-top: 36px;
      }
    }
  `,
})
export class SampleGridComponent {
  readonly #dialogs = inject(Dialogs);
  protected readonly samples = SAMPLES;
  protected readonly widgets = signal(SAMPLES);
  protected readonly editable = signal(false);
  protected readonly swapWidgets = signal(false);
  /**
   * The position is flattened into the item: Plum becomes `x` 4, `y` 0, `cols` 4, `rows` 1 beside
   * its text and colour. The order stays that of `widgets`, so an index counts the same in both.
   */
  protected readonly items = computed(() =>
    this.widgets().map((one) => ({ ...one, ...one.position, key: one.text, name: one.text })),
  );

  protected move(text: string, to: GridPosition): void {
    // The other boxes keep their objects, and a text that matches none changes nothing.
    this.widgets.update((all) => all.map((one) => (one.text === text ? { ...one, position: positionOf(to) } : one)));
  }

  /**
   * Changes nothing unless the question is confirmed. `toSpliced` returns a copy, whereas `splice`
   * would cut the box out of the array that `samples` shares, and starting over could not bring it
   * back.
   */
  protected async askDeleteWidget(index: number): Promise<void> {
    if (await this.#dialogs.confirm(`Delete ${this.widgets()[index]!.text}?`))
      this.widgets.update((all) => all.toSpliced(index, 1));
  }
}
