import {
  Component,
  computed,
  effect,
  inject,
  Injector,
  input,
  signal,
  untracked,
  viewChild,
  ViewContainerRef,
} from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { valueAt } from '../../../domain/records/paths.ts';
import { CHANGED_MEANWHILE } from '../../../domain/records/rules.ts';
import type { EmbeddedBlock } from './embedded-block.ts';
import { type FormStore, type Member, withValue } from './form-store.ts';
import type { FormBlock, FormPart } from './layout.ts';
import { lazyComponent } from './lazy-component.ts';
import { scrollToMessage } from './scroll-to-message.ts';

type Embedded = Partial<EmbeddedBlock<unknown>> & Pick<Member, 'saveUnsent'>;

/** Places a part or a block in a form or a view, hands it what is stored, and lets the form ask it like any control. */
@Component({
  selector: 'app-embedded-part',
  imports: [TranslatePipe],
  template: `
    @if (entry().title; as title) {
      <h2>{{ title | translate }}</h2>
    }
    <ng-container #place />
    @if (lazy.failed()) {
      <p role="alert">{{ 'FORMS.PART_FAILED' | translate }}</p>
    }
    @if (clash(); as text) {
      <p role="alert">{{ text | translate }}</p>
    }
  `,
  styles: `
    :host {
      display: grid;
      gap: var(--gap);
      min-width: 0;
      scroll-margin: 96px;
    }
    :host([hidden]) {
      display: none;
    }
    h2 {
      margin-bottom: -4px;
      font-size: 1rem;
      font-weight: 600;
    }
    :host(:not(:first-child)) {
      margin-top: 12px;
    }
    p {
      color: var(--danger-color);
    }
  `,
  host: {
    '[hidden]': '!visible() || isEmpty()',
    '[class.awaited]': 'isAwaited()',
    '(entered)': 'keepStart()',
  },
})
export class EmbeddedPartComponent {
  readonly entry = input.required<FormPart | FormBlock>();
  readonly form = input.required<FormStore>();

  readonly #injector = inject(Injector);
  protected readonly place = viewChild.required('place', { read: ViewContainerRef });
  protected readonly visible = computed(() => this.form().follow(this.entry().when) ?? true);
  /** A heading waits for what it stands above. */
  protected readonly isEmpty = computed(() => {
    const block = this.lazy.instance();
    return block ? (block.isEmpty?.() ?? false) : !this.lazy.failed();
  });
  protected readonly lazy = lazyComponent<unknown>(
    () => {
      const entry = this.entry();
      this.form().loads();
      const { mode, record } = untracked(() => this.form().place());
      // A hidden list would ask for records that the person may not read.
      if (mode === 'view' && !this.visible()) return undefined;
      return 'part' in entry
        ? { load: entry.part, place: this.place(), inputs: entry.inputs ?? {} }
        : { load: entry.block, place: this.place(), inputs: { ...entry.inputs, mode, record } };
    },
    (loading) => this.form().waitFor(loading),
  ) as ReturnType<typeof lazyComponent<Embedded>>;
  /** Once something is entered, nothing below it is hidden anymore. */
  protected readonly isAwaited = computed(() => {
    if (!this.visible() || this.lazy.failed() || this.form().hasInput()) return false;
    const block = this.lazy.instance();
    return !block || (block.isReading?.() ?? false);
  });
  readonly #reference = computed(() => this.form().follow((this.entry() as FormPart).reference));

  /** Says that somebody else has stored another value than the one that was entered here. */
  protected readonly clash = signal('');
  /** The value with which it began, once something was entered. */
  #start?: { readonly value: unknown };

  constructor() {
    effect(() => {
      this.lazy.instance();
      this.#start = undefined;
    });
    effect(() => {
      const [block, reference] = [this.lazy.instance(), this.#reference()];
      untracked(() => this.#load(block, reference));
    });
    effect((onCleanup) => {
      const shown = () => (this.visible() ? this.lazy.instance() : undefined);
      const [form, { name }] = [this.form(), this.entry()];
      const member: Member = {
        label: () => this.entry().title ?? this.entry().section ?? '',
        isValid: () => {
          this.clash.set('');
          return shown()?.check?.() ?? true;
        },
        focus: () => scrollToMessage((this.place().element.nativeElement as Node).parentElement!, this.#injector),
        sent: () => this.#sent(shown()),
        saveUnsent: async () => shown()?.saveUnsent?.(),
        pending: () => shown()?.pending?.(),
        entered: () => (shown() ? this.#start && { start: this.#start.value, value: shown()!.value?.() } : undefined),
        reload: () => {
          this.#start &&= { value: shown()?.value?.() };
          this.#load(shown(), this.#reference());
        },
        touch: () => this.keepStart(),
        tellOther: (stored, at) => {
          const block = shown();
          if (block) this.clash.set(block.othersTexts?.(valueAt(stored, name), at) ?? CHANGED_MEANWHILE);
          return !!block;
        },
      };
      onCleanup(untracked(() => form.register(name, member)));
    });
  }

  /** Controls report before they change the value. */
  protected keepStart(): void {
    if ('part' in this.entry()) this.#start ??= { value: this.lazy.instance()?.value?.() };
  }

  #load(block: Embedded | undefined, reference: number | undefined): void {
    const [entry, form] = [this.entry(), this.form()];
    const { mode, enterprise } = form.place();
    if ('part' in entry)
      block?.load?.(form.get(entry.name), { mode, enterpriseId: enterprise.enterprise_id, reference });
  }
  /** A part that is not there sends nothing, so what is stored stays. */
  #sent(block: Embedded | undefined): object | undefined {
    const entry = this.entry();
    if (!block?.value || !('part' in entry)) return undefined;
    const value = block.value();
    const own = this.form().follow((context) => entry.sendAs?.(value as never, context));
    return { ...(own ?? withValue({}, entry.name, value)), ...block.beside?.() };
  }
}
