import { DestroyRef, ElementRef, inject, Injectable } from '@angular/core';
import {
  type CanActivateChildFn,
  NavigationCancel,
  NavigationCancellationCode,
  NavigationEnd,
  NavigationError,
  Router,
} from '@angular/router';
import { filter } from 'rxjs';
import { Dialogs } from '../dialogs/dialogs.ts';

/** Knows what has been typed and is not stored, and asks before it would be lost. */
@Injectable({ providedIn: 'root' })
export class UnsavedInput {
  readonly #dialogs = inject(Dialogs);
  readonly #holders = new Set<() => boolean>();
  /** The answer holds until the next page is there, also when another navigation takes over on the way. */
  #isDropped = false;

  constructor() {
    inject(Router)
      .events.pipe(
        filter(
          (event) =>
            event instanceof NavigationEnd ||
            event instanceof NavigationError ||
            (event instanceof NavigationCancel && event.code !== NavigationCancellationCode.SupersededByNewNavigation),
        ),
      )
      .subscribe(() => (this.#isDropped = false));
    window.addEventListener('beforeunload', (event) => this.isThere() && event.preventDefault());
  }

  /** Asks `holds` as long as the component that calls this is shown. Kept pages lose nothing. */
  watch(holds: () => boolean): void {
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    const holder = () => host.isConnected && holds();
    this.#holders.add(holder);
    inject(DestroyRef).onDestroy(() => this.#holders.delete(holder));
  }

  async mayLeave(): Promise<boolean> {
    if (this.isThere()) this.#isDropped = await this.#dialogs.mayDrop();
    return !this.isThere();
  }

  /** For pages that must be left in any case. */
  drop(): void {
    this.#isDropped = true;
  }

  isThere(): boolean {
    return !this.#isDropped && (this.#dialogs.hasInput() || [...this.#holders].some((holds) => holds()));
  }
}

/** Route guard for the pages that take another one's place. */
export const confirmLeaving: CanActivateChildFn = () => inject(UnsavedInput).mayLeave();
