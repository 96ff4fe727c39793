import { Directive, ElementRef, inject } from '@angular/core';
import { ImageZoom } from './image-zoom.ts';

/** A picture that a press shows on the whole screen. Its `alt` names the button that it then is. */
@Directive({
  selector: 'img[appZoomable]',
  host: {
    role: 'button',
    tabindex: '0',
    style: 'cursor: zoom-in',
    '(click)': 'open()',
    '(keydown.enter)': 'open()',
    '(keydown.space)': '$event.preventDefault(); open()',
  },
})
export class ZoomableDirective {
  readonly #picture = inject<ElementRef<HTMLImageElement>>(ElementRef).nativeElement;
  readonly #zoom = inject(ImageZoom);

  protected open(): void {
    void this.#zoom.open({ url: this.#picture.src, title: this.#picture.alt });
  }
}
