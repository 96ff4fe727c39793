import { DestroyRef, inject, Injectable, signal } from '@angular/core';
import type { ClickWidgetInfo } from '../../../domain/health/boards/board-widgets.ts';
import { UntilLeave } from './until-leave.ts';

const PARTICLES_MS = 2000;
const GROUPS = ['particles_', 'particles-2_', 'particles-3_'];

/** The sounds and the short animations of a board's widgets. */
@Injectable()
export class WidgetEffects {
  readonly #running = inject(UntilLeave);
  readonly #player = new Audio();
  /** Ids of the groups of particles that fly at the moment. */
  readonly animating = signal<ReadonlySet<string>>(new Set());

  constructor() {
    inject(DestroyRef).onDestroy(() => this.#player.pause());
  }

  /** One sound at a time: a new one ends the last. */
  play(audioFile: string): void {
    this.#player.pause();
    this.#player.src = audioFile;
    // Browsers block audio until the person has interacted with the page.
    this.#player.play().catch(() => undefined);
  }

  /** At most three groups of a widget fly at a time. */
  particlesclick(index: number): void {
    const free = GROUPS.map((group) => group + index).find((id) => !this.animating().has(id));
    if (!free) return;
    this.animating.update((known) => new Set(known).add(free));
    this.#running.after(free, PARTICLES_MS, () =>
      this.animating.update((known) => new Set([...known].filter((id) => id !== free))),
    );
  }

  /** Marks the elements that a widget names. Filling the widget again draws them anew, so they are marked twice. */
  animate({ actionClass, actionTag }: ClickWidgetInfo, startMs: number, endMs: number): void {
    if (!actionClass || !actionTag) return;
    const mark = (isOn: boolean) => {
      for (const element of document.getElementsByClassName(actionTag)) element.classList.toggle(actionClass, isOn);
    };
    mark(true);
    this.#running.after(`${actionTag} again`, startMs, () => mark(true));
    this.#running.after(`${actionTag} off`, endMs, () => mark(false));
  }
}
