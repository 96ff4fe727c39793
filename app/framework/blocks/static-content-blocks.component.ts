import { Component, input, linkedSignal } from '@angular/core';
import { type StaticContentBlock, StaticContentBlockComponent } from './static-content-block.component.ts';

/** The blocks of a page; each opens and closes by itself. */
@Component({
  selector: 'app-static-content-blocks',
  imports: [StaticContentBlockComponent],
  template: `
    @for (block of open(); track $index) {
      <app-static-content-block [block]="block" (handleTab1)="handleTab1($index, $event)" />
    }
  `,
  styles: ':host { display: grid; gap: 8px; }',
})
export class StaticContentBlocksComponent {
  readonly blocks = input.required<readonly StaticContentBlock[]>();
  protected readonly open = linkedSignal(() => this.blocks());

  protected handleTab1(index: number, status: boolean): void {
    this.open.update((blocks) =>
      blocks.map((block, place) => (place === index ? { ...block, status: !status } : block)),
    );
  }
}
