/*
 * Binds a Quill editor with its own toolbar, and optionally a plain text area for the markup, to
 * one form field. The field's value is the single source: an effect loads it into the editor, and
 * changes by the person go back through storedMarkup. #shown holds the markup that the editor
 * already stands for, which keeps the two directions from chasing each other. The editor is
 * created on the effect's first run, so nothing may count on it before then.
 */
import {
  booleanAttribute,
  Component,
  computed,
  effect,
  type ElementRef,
  inject,
  input,
  signal,
  untracked,
  viewChild,
  ViewEncapsulation,
} from '@angular/core';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import Quill from 'quill';
import { safeMarkup } from '../../core/markup/safe-markup.ts';
import { BoundControl } from '../forms/bound-control.ts';
import { FormDialogs } from '../forms/form-dialogs.ts';
import { showsNothing, storedMarkup } from './editor-markup.ts';
import { asText, type FieldMessage, REQUIRED } from './field-control.ts';
import { FieldMessageComponent } from './field-message.component.ts';

/**
 * The value is what Quill gets when the button is switched on. A link has none here, because its
 * value is the address that the person enters.
 */
const TOOLS = [
  { label: 'BOLD', icon: 'bold', format: 'bold', value: true },
  { label: 'ITALIC', icon: 'italic', format: 'italic', value: true },
  { label: 'UNDERLINE', icon: 'underline', format: 'underline', value: true },
  { label: 'HEADING', icon: 'heading', format: 'header', value: 2 },
  { label: 'BULLETS', icon: 'list-ul', format: 'list', value: 'bullet' },
  { label: 'NUMBERS', icon: 'list-ol', format: 'list', value: 'ordered' },
  { label: 'QUOTE', icon: 'quote-left', format: 'blockquote', value: true },
  { label: 'LINK', icon: 'link', format: 'link', value: undefined },
] as const;
type Tool = (typeof TOOLS)[number];

/** What survives in stored and pasted text. Colours and fonts don't: they would clash with the theme. */
const FORMATS = [...TOOLS.map(({ format }) => format), 'strike', 'script', 'code', 'indent', 'image', 'table'];
const LINK = /^(https?:\/\/|mailto:|tel:|\/)\S+$/i;
const ARROWS: Readonly<Record<string, number>> = { ArrowLeft: -1, ArrowRight: 1 };

/** Formatted text. Stored markup is left as it is until the person changes something. */
@Component({
  selector: 'app-rich-text-field',
  imports: [FieldMessageComponent, TranslatePipe],
  // The editor's own elements are not Angular's, so scoped styles would miss them.
  encapsulation: ViewEncapsulation.None,
  styleUrl: './rich-text-field.component.scss',
  template: `
    <span class="caption" aria-hidden="true">{{ field().label() | translate }}{{ field().required() ? '*' : '' }}</span>
    <div class="frame" [class.faulty]="message()" [class.locked]="field().locked()">
      @if (!field().locked()) {
        <div #bar role="toolbar" [attr.aria-label]="'RICH_TEXT.FORMATS' | translate" (keydown)="move($event, bar)">
          @for (tool of tools(); track tool.label) {
            @let name = 'RICH_TEXT.' + tool.label | translate;
            <button
              type="button"
              [title]="name"
              [tabIndex]="$index === toolInFocus() ? 0 : -1"
              [attr.aria-label]="name"
              [attr.aria-pressed]="isOn(tool)"
              [disabled]="showsSource()"
              (mousedown)="$event.preventDefault()"
              (click)="use(tool)"
            >
              <i [class]="'fas fa-' + tool.icon" aria-hidden="true"></i>
            </button>
          }
          @if (source()) {
            <button
              type="button"
              class="to-source"
              [title]="'RICH_TEXT.SOURCE' | translate"
              [attr.aria-label]="'RICH_TEXT.SOURCE' | translate"
              [attr.aria-pressed]="showsSource()"
              (click)="chosenSource.set(!showsSource())"
            >
              <i class="fas fa-code" aria-hidden="true"></i>
            </button>
          }
        </div>
      }
      <div #paper [hidden]="showsSource()"></div>
      @if (showsSource()) {
        <textarea
          #code
          spellcheck="false"
          autocapitalize="off"
          [attr.aria-label]="field().label() | translate"
          [placeholder]="placeholder() | translate"
          [readOnly]="field().locked()"
          [value]="markup()"
          (input)="typeSource(code.value)"
        ></textarea>
      }
    </div>
    @if (message(); as fault) {
      <app-field-message class="fault" role="alert" [message]="fault" />
    }
  `,
})
export class RichTextFieldComponent extends BoundControl {
  /** The key of a text. */
  readonly placeholder = input('');
  /** A CSS length. With it the editor is at least so high, and grows with its text. */
  readonly height = input<string>();
  /** The formats that the toolbar leaves out. */
  readonly without = input<readonly Tool['format'][]>([]);
  /** The markup can also be written as such. One with attributes, which the editor would drop, opens that way. */
  readonly source = input(false, { transform: booleanAttribute });

  readonly #dialogs = inject(FormDialogs);
  readonly #texts = inject(TranslateService);
  /**
   * The formats at the caret or selection, copied from Quill into a signal so that the toolbar
   * buttons follow them.
   */
  readonly #formats = signal<Record<string, unknown>>({});
  protected readonly markup = computed(() => asText(this.field().value()));
  #editor?: Quill;
  /** The value that the editor shows, so that the echo of typing doesn't move the caret. */
  #shown = '';

  protected readonly tools = computed(() => TOOLS.filter(({ format }) => !this.without().includes(format)));
  /**
   * Undefined until the person picks a view; from then on the choice, even false, outweighs the
   * guess from the markup.
   */
  protected readonly chosenSource = signal<boolean | undefined>(undefined);
  protected readonly showsSource = computed(
    () => this.source() && (this.chosenSource() ?? /<[^<>]*\s(class|type|style)=|<iframe/.test(this.markup())),
  );
  /**
   * The place of the one tool button that Tab can reach; the other tool buttons have a tabIndex of
   * -1.
   */
  protected readonly toolInFocus = signal(0);
  protected readonly paper = viewChild.required<ElementRef<HTMLElement>>('paper');
  protected readonly message = signal<FieldMessage | undefined>(undefined);

  constructor() {
    super();
    effect(() => {
      const [paper, markup] = [this.paper().nativeElement, this.markup()];
      // Created once and then reused. Untracked, so that the placeholder and height read in #open
      // don't make this effect run again.
      const editor = (this.#editor ??= untracked(() => this.#open(paper)));
      editor.enable(!this.field().locked());
      editor.root.ariaLabel = this.#texts.instant(this.field().label()) as string;
      editor.root.ariaRequired = String(this.field().required());
      editor.root.ariaInvalid = String(!!this.message());
      // The lock, label and message above are applied on each run, even if the text is the same.
      // Text that the editor itself produced ends here, as loading it again would lose the caret.
      if (markup === this.#shown) return;
      this.#shown = markup;
      untracked(() => {
        // Browsers collapse blanks after a line break; the editor would show them as an indent.
        const html = safeMarkup(markup).replace(/<br> +/g, '<br>');
        // Silent, so no text-change event comes and merely opening a record doesn't rewrite its
        // stored markup.
        editor.setContents(editor.clipboard.convert({ html }), 'silent');
        // Otherwise undo could go back behind the loaded text, to an empty editor or the value
        // before it.
        editor.history.clear();
      });
    });
  }

  /**
   * A locked field is never missing, since the person couldn't fill it. Where source is allowed,
   * any markup counts as content, even such as shows nothing; otherwise something must be visible.
   */
  override isValid(): boolean {
    const isMissing =
      this.field().required() &&
      !this.field().locked() &&
      (this.source() ? !this.markup() : showsNothing(this.markup()));
    this.showMessage(isMissing ? REQUIRED : undefined);
    return !isMissing;
  }
  override focus(): void {
    this.#editor?.focus();
  }
  override showMessage(message: FieldMessage | undefined): void {
    this.message.set(message);
  }

  protected typeSource(markup: string): void {
    // Pins the source view. Left to the guess, the text area would vanish as soon as the last
    // telling attribute was deleted. #shown stays untouched, so the effect also loads the typed
    // markup into the hidden editor.
    this.chosenSource.set(true);
    this.message.set(undefined);
    this.field().change(markup);
  }
  /**
   * A tool without a value is on if its format is there at all. Others need the exact value: a
   * header of level 1 doesn't press the heading button, which stands for 2.
   */
  protected isOn({ format, value }: Tool): boolean {
    return value === undefined ? !!this.#formats()[format] : this.#formats()[format] === value;
  }
  protected use(tool: Tool): void {
    const editor = this.#editor!;
    editor.focus();
    if (tool.format === 'link') return void this.#link(editor);
    // A pressed button sends false, which removes the format; otherwise its value is set, such as
    // 2 for a heading. The source "user" lets the text-change listener store the result.
    editor.format(tool.format, !this.isOn(tool) && tool.value, 'user');
    // With only a caret, a format changes no text yet, so the buttons' state is read here at once.
    this.#formats.set(editor.getFormat());
  }
  /** The toolbar is one tab stop; arrow keys move within it. */
  protected move({ key }: KeyboardEvent, bar: HTMLElement): void {
    if (!ARROWS[key]) return;
    const { length } = this.tools();
    // Adding the length keeps the sum from going below zero: with eight tools, left from place 0
    // gives (0 - 1 + 8) % 8 = 7, the last one.
    this.toolInFocus.update((place) => (place + ARROWS[key]! + length) % length);
    // The tool buttons come first in the bar, in the order of tools(), so the place is also the
    // index here. The source button stands behind them.
    bar.querySelectorAll('button')[this.toolInFocus()]?.focus();
  }

  /**
   * Builds the editor and its listeners. The text is not loaded here but by the effect that calls
   * this.
   */
  #open(paper: HTMLElement): Quill {
    const editor = new Quill(paper, {
      formats: FORMATS,
      placeholder: this.placeholder() && (this.#texts.instant(this.placeholder()) as string),
      modules: {
        // Tab leaves the field, and a dropped picture doesn't end up inside the record as a data address.
        keyboard: { bindings: { tab: null, indent: null, outdent: null } },
        uploader: { mimetypes: [] },
      },
    });
    if (this.height()) Object.assign(editor.root.style, { minHeight: this.height(), maxHeight: 'none' });
    editor.root.role = 'textbox';
    editor.root.ariaMultiLine = 'true';
    editor.on('text-change', (_change, _before, source) => {
      // Only the person's own changes may reach the field; any made by code would replace the
      // stored markup with the editor's version of it.
      if (source !== 'user') return;
      // Remembers the very text that the field gets, so that the effect finds it equal when it
      // comes back.
      this.#shown = storedMarkup(editor.getSemanticHTML());
      this.message.set(undefined);
      this.field().change(this.#shown);
    });
    editor.on('editor-change', () => {
      // An editor without focus has no range. The buttons then keep their last state; asking Quill
      // for formats without a range would pull the focus back.
      const range = editor.selection.lastRange;
      if (range) this.#formats.set(editor.getFormat(range));
    });
    return editor;
  }

  /** Links the selection, or changes the link at the caret. An empty address removes it. */
  async #link(editor: Quill): Promise<void> {
    // Passing true focuses the editor first, so there is a range to take apart. It is read before
    // the dialog opens, as that takes the focus away.
    let { index, length } = editor.getSelection(true);
    const before = editor.getFormat(index, length)['link'];
    const [leaf] = editor.getLeaf(index);
    // With only a caret inside a link, the range grows to the whole piece of text around it: a
    // caret at 12 in a linked word of five letters from 10 becomes index 10, length 5.
    if (before && !length && leaf) [index, length] = [editor.getIndex(leaf), leaf.length()];
    const answer = await this.#dialogs.ask<{ address?: string }>({
      title: 'RICH_TEXT.LINK',
      values: { address: typeof before === 'string' ? before : '' },
      layout: [
        {
          name: 'address',
          label: 'RICH_TEXT.ADDRESS',
          control: 'text',
          wide: true,
          // An empty address passes, since that is how a link is removed.
          check: ({ values: { address } }) =>
            !address || LINK.test(address.trim()) ? undefined : 'COMMON_VALIDATION_MESSAGES.VALID_URL',
        },
      ],
    });
    // No answer means the dialog was dismissed and the link stays, unlike an answer with an empty
    // address.
    if (!answer) return;
    const address = answer.address?.trim() ?? '';
    // False takes the link off the range. With nothing selected and no link at the caret, the
    // address itself is inserted as the linked text; if it is empty too, nothing changes.
    if (length) editor.formatText(index, length, 'link', address || false, 'user');
    else if (address) editor.insertText(index, address, 'link', address, 'user');
    // Puts the caret behind the link: five letters linked from 10 give 15, while "/about" inserted
    // at 10 gives 16.
    editor.setSelection(index + (length || address.length), 0);
  }
}
