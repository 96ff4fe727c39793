import {
  createRepositionScrollStrategy,
  type FlexibleConnectedPositionStrategy,
  type OverlayRef,
  type ScrollStrategy,
} from '@angular/cdk/overlay';
import { inject, Injector } from '@angular/core';
import { MAT_AUTOCOMPLETE_SCROLL_STRATEGY } from '@angular/material/autocomplete';
import { pinnedHeight } from './pinned-height.ts';

class ClearOfButtons implements ScrollStrategy {
  readonly #moving: ScrollStrategy;
  #list!: OverlayRef;

  constructor(moving: ScrollStrategy) {
    this.#moving = moving;
  }
  attach(list: OverlayRef): void {
    this.#list = list;
    this.#moving.attach(list);
  }
  /** Runs before the list is placed. */
  enable(): void {
    const place = this.#list.getConfig().positionStrategy as FlexibleConnectedPositionStrategy;
    place.withViewportMargin({ bottom: pinnedHeight(this.#list.hostElement) });
    this.#moving.enable();
  }
  disable(): void {
    this.#moving.disable();
  }
  detach(): void {
    this.#moving.detach?.();
  }
}

/** For controls with a list of choices: it opens upwards where it would reach a form's pinned buttons. */
export const clearOfButtons = {
  provide: MAT_AUTOCOMPLETE_SCROLL_STRATEGY,
  useFactory: () => {
    const injector = inject(Injector);
    return () => new ClearOfButtons(createRepositionScrollStrategy(injector));
  },
};
