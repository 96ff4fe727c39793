import {
  afterNextRender,
  computed,
  Directive,
  effect,
  ElementRef,
  inject,
  Injector,
  input,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { type MatAutocomplete, MatAutocompleteTrigger } from '@angular/material/autocomplete';
import { FieldControl } from './field-control.ts';
import { optionsWith, type Option } from './option.ts';

const STEP = 60;
/** How long a search without local matches waits for options from the host. */
const PATIENCE_MS = 3000;

/** Filters the loaded options at once, while the host may fetch more. */
@Directive({
  host: {
    // The list opens when the field is pressed, typed into or left to the arrow keys. The focus alone can come from a dialog
    // that opens, or from a message, and the list would cover what is there to be read.
    '(focusin)': 'trigger().closePanel()',
    // Alt+Down opens the list, but some browsers would also scroll the page away from it.
    '(keydown.alt.arrowdown)': '$event.preventDefault()',
  },
})
export abstract class OptionSearch<O extends Option, T> extends FieldControl<T> {
  readonly #injector = inject(Injector);
  readonly #host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  readonly options = input<readonly O[]>([]);
  /** What to do first, once it is known that there is nothing to choose from. */
  readonly missing = input('');
  /** What an empty list says while it isn't known whether there are options. */
  readonly note = input('');
  readonly searchValueChange = output<string>();

  protected readonly trigger = viewChild.required(MatAutocompleteTrigger);
  protected readonly searching = signal(false);
  readonly #near = signal(false);
  readonly #text = signal('');
  readonly #most = signal(STEP);
  readonly #found = computed(() => optionsWith(this.options(), this.#text()));
  /** Long lists render on first use and grow as they are scrolled. */
  protected readonly listed = computed(() => (this.#near() ? this.#found().slice(0, this.#most()) : []));
  #timer?: ReturnType<typeof setTimeout>;

  constructor(empty: T) {
    super(empty);
    effect(() => {
      this.options();
      this.searching.set(false);
    });
  }

  /** Hides the loading indicator. */
  hideLoader(milliseconds = 0): void {
    clearTimeout(this.#timer);
    this.#timer = setTimeout(() => this.searching.set(false), milliseconds);
  }

  protected listAll(): void {
    this.#list('');
  }
  protected search(text: string): void {
    this.#list(text);
    this.searching.set(!this.#found().length);
    if (this.searching()) this.hideLoader(PATIENCE_MS);
    this.searchValueChange.emit(text);
  }
  protected matches(): readonly O[] {
    return this.#found();
  }

  /** Lists more options as it is scrolled, and tells its height to pages that keep something in sight below it. */
  protected growWith(choices: MatAutocomplete): void {
    const listen = () => {
      const list = choices.panel?.nativeElement as HTMLElement | undefined;
      if (list)
        new ResizeObserver(() => this.#host.style.setProperty('--list-height', `${list.offsetHeight}px`)).observe(list);
      list?.addEventListener('scroll', () => {
        const left = list.scrollHeight - list.scrollTop - list.clientHeight;
        if (left < list.clientHeight && this.#most() < this.#found().length) this.#most.update((most) => most + STEP);
      });
    };
    afterNextRender(listen, { injector: this.#injector });
  }

  #list(text: string): void {
    this.#near.set(true);
    this.#text.set(text);
    this.#most.set(STEP);
  }
}
