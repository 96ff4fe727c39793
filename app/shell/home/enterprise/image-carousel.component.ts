import { Component, computed, input, linkedSignal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

export interface CarouselImage {
  readonly _id: number;
  readonly title: string;
  readonly source: string;
}

/** Pictures of which one shows at a time. */
@Component({
  selector: 'app-image-carousel',
  imports: [TranslatePipe],
  template: `
    @let image = images()[active()]!;
    @if (asBackground()) {
      <div class="picture" role="img" [attr.aria-label]="image.title" [style.background-image]="background()"></div>
    } @else {
      <img class="picture" [src]="image.source" [alt]="image.title" />
    }
    <p aria-live="polite">{{ image.title }}</p>
    @if (images().length > 1) {
      <button type="button" [attr.aria-label]="'COMMON_BUTTONS.BUTTON_PREVIOUS' | translate" (click)="move(-1)">
        <i class="fas fa-chevron-left" aria-hidden="true"></i>
      </button>
      <button type="button" class="next" [attr.aria-label]="'COMMON_BUTTONS.BUTTON_NEXT' | translate" (click)="move(1)">
        <i class="fas fa-chevron-right" aria-hidden="true"></i>
      </button>
    }
  `,
  styles: `
    :host {
      position: relative;
      display: block;
      overflow: hidden;
      border-radius: 16px;
      background: var(--quiet-color);
    }
    .picture {
      display: block;
      width: 100%;
      aspect-ratio: 16 / 9;
      background: center / cover;
      object-fit: cover;
    }
    p {
      position: absolute;
      inset: auto 0 0;
      padding: 40px 16px 12px;
      background: linear-gradient(transparent, rgb(0 0 0 / 66%) 40px);
      color: #fff;
      font-weight: 600;
      text-align: center;
    }
    button {
      position: absolute;
      top: 50%;
      left: 8px;
      width: 44px;
      height: 44px;
      border: 0;
      border-radius: 50%;
      background: rgb(0 0 0 / 55%);
      color: #fff;
      cursor: pointer;
      translate: 0 -50%;
    }
    .next {
      right: 8px;
      left: auto;
    }
    button:focus-visible {
      outline: 2px solid #fff;
      outline-offset: -4px;
    }
  `,
  host: { role: 'group', 'aria-roledescription': 'carousel' },
})
export class ImageCarouselComponent {
  readonly images = input.required<readonly CarouselImage[]>();
  readonly asBackground = input(false);
  protected readonly active = linkedSignal({ source: this.images, computation: () => 0 });
  protected readonly background = computed(() => `url("${encodeURI(this.images()[this.active()]!.source)}")`);

  protected move(steps: number): void {
    const { length } = this.images();
    this.active.update((active) => (active + steps + length) % length);
  }
}
