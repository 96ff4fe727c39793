import { NgTemplateOutlet } from '@angular/common';
import {
  afterRenderEffect,
  Component,
  computed,
  contentChild,
  DestroyRef,
  type ElementRef,
  inject,
  input,
  output,
  TemplateRef,
  viewChild,
  viewChildren,
  ViewEncapsulation,
} from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { GridStack, type GridItemHTMLElement } from 'gridstack';
import { positionOf, type GridPosition } from '../../../domain/reports/dashboards/dashboard.ts';
import { textScale } from '../../core/text-scale.ts';
import { cellsOf, StillEngine } from './still-engine.ts';

export interface GridItem extends GridPosition {
  readonly key: number | string;
  readonly name: string;
}

const [CELL, GAP] = [105, 5];
/** Room below the last widget while editing. */
const SPARE_ROWS = 2;
const STEPS: Readonly<Record<string, readonly [number, number]>> = {
  ArrowLeft: [-1, 0],
  ArrowRight: [1, 0],
  ArrowUp: [0, -1],
  ArrowDown: [0, 1],
};

const isAt = (item: GridPosition, { gridstackNode }: GridItemHTMLElement) =>
  !!gridstackNode && JSON.stringify(cellsOf(gridstackNode)) === JSON.stringify(positionOf(item));

/** Widgets on a grid of cells, moved and resized by pointer or keyboard. The page owns their positions. */
@Component({
  selector: 'app-widget-grid',
  imports: [NgTemplateOutlet, TranslatePipe],
  // The library's own elements are not Angular's, so scoped styles would miss them.
  encapsulation: ViewEncapsulation.None,
  styleUrl: './widget-grid.component.scss',
  template: `
    <div
      #surface
      class="grid-stack"
      [style.--columns]="width()"
      [style.--pitch.px]="pitch"
      [style.--row.px]="rowHeight"
    >
      @for (item of items(); track item.key) {
        <div #cell class="grid-stack-item">
          <section class="grid-stack-item-content" [attr.aria-label]="item.name">
            <button
              type="button"
              class="widget-handle"
              [hidden]="!editable()"
              [attr.aria-label]="'WIDGET_GRID.HANDLE' | translate: { name: item.name }"
              (keydown)="step($event, cell)"
            >
              <i class="fas fa-grip-vertical" aria-hidden="true"></i>
              <span class="ellipsis">{{ item.name }}</span>
            </button>
            <ng-container *ngTemplateOutlet="body(); context: { $implicit: item, index: $index }" />
          </section>
        </div>
      }
    </div>
  `,
  host: { '[class.editable]': 'editable()' },
})
export class WidgetGridComponent<Item extends GridItem> {
  readonly items = input.required<readonly Item[]>();
  /** The grid has more where its items reach further. */
  readonly columns = input.required<number>();
  readonly editable = input(false);
  /** A widget that is moved onto one of its size changes places with it. */
  readonly swaps = input(false);
  /** An item at its new position. */
  readonly itemChange = output<Item>();

  protected readonly pitch = CELL + GAP;
  /** Large letters need more lines, not more columns. */
  protected readonly rowHeight = this.pitch * textScale();
  protected readonly body = contentChild.required(TemplateRef);
  protected readonly surface = viewChild.required<ElementRef<HTMLElement>>('surface');
  protected readonly cells = viewChildren<ElementRef<GridItemHTMLElement>>('cell');
  protected readonly width = computed(() => Math.max(this.columns(), ...this.items().map(({ x, cols }) => x + cols)));
  #grid?: GridStack;

  constructor() {
    afterRenderEffect(() => {
      const [items, cells] = [this.items(), this.cells().map(({ nativeElement }) => nativeElement)];
      const isCurrent =
        this.#grid?.getColumn() === this.width() &&
        this.#grid.engine.nodes.length === items.length &&
        items.every((item, i) => isAt(item, cells[i]!));
      const grid = isCurrent ? this.#grid! : this.#layOut(items, cells);
      (grid.engine as StillEngine).swaps = this.swaps();
      grid.updateOptions({ minRow: this.editable() ? grid.engine.getRow() + SPARE_ROWS : 1 });
      grid.setStatic(!this.editable());
    });
    inject(DestroyRef).onDestroy(() => this.#grid?.destroy(false));
  }

  /** Arrows move a widget; with Shift they resize it. */
  protected step(event: KeyboardEvent, { gridstackNode: node }: GridItemHTMLElement): void {
    const step = STEPS[event.key];
    if (!step || !node) return;
    event.preventDefault();
    const [{ x, y, cols, rows }, [across, down]] = [cellsOf(node), step];
    const move = event.shiftKey ? { x, y, w: cols + across, h: rows + down } : { x: x + across, y: y + down };
    const { engine } = this.#grid!;
    // Else the widget would be packed back up to where it was.
    engine.beginUpdate(node);
    const isMoved = engine.moveNodeCheck(node, move);
    engine.endUpdate();
    if (isMoved) this.#report();
  }

  #report(): void {
    const cells = this.cells().map(({ nativeElement }) => nativeElement);
    for (const [i, item] of this.items().entries())
      if (!isAt(item, cells[i]!)) this.itemChange.emit({ ...item, ...cellsOf(cells[i]!.gridstackNode!) });
  }

  #layOut(items: readonly Item[], cells: readonly GridItemHTMLElement[]): GridStack {
    this.#grid?.destroy(false);
    const options = {
      auto: false,
      mode: 'float',
      engineClass: StillEngine,
      column: this.width(),
      cellHeight: this.rowHeight,
      margin: GAP / 2,
      handle: '.widget-handle',
      alwaysShowResizeHandle: true,
      animate: false,
    } as const;
    const grid = (this.#grid = GridStack.init(options, this.surface().nativeElement)!);
    for (const [i, { x, y, cols, rows }] of items.entries()) grid.makeWidget(cells[i]!, { x, y, w: cols, h: rows });
    grid.on('change', () => this.#report());
    return grid;
  }
}
