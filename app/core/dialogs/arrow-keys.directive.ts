import { Directive, ElementRef, inject } from '@angular/core';

const STEPS: Readonly<Record<string, number>> = { ArrowDown: 1, ArrowUp: -1 };

/** The arrow keys lead through a dialog's list of actions, also from the dialog itself, which may have the focus first. */
@Directive({ selector: '[appArrowKeys]', host: { '(document:keydown)': 'follow($event)' } })
export class ArrowKeysDirective {
  readonly #list: HTMLElement = inject(ElementRef).nativeElement;

  protected follow(event: KeyboardEvent): void {
    const step = STEPS[event.key];
    const focused = document.activeElement!;
    if (!step || !(focused.contains(this.#list) || this.#list.contains(focused))) return;
    event.preventDefault();
    const actions = [...this.#list.querySelectorAll('button')];
    const from = Math.max(actions.indexOf(focused as HTMLButtonElement), step < 0 ? 0 : -1);
    actions.at((from + step) % actions.length)?.focus();
  }
}
