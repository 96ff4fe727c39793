import {
  Component,
  computed,
  inject,
  linkedSignal,
  output,
  resource,
  signal,
  viewChild,
  type ElementRef,
} from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { type Participant } from '../../../domain/messaging/chat/conversation.ts';
import { markupOf, piecesOf, type Piece } from '../../../domain/messaging/chat/message-text.ts';
import { pictureOf } from '../../../domain/records/person.ts';
import { searchedText } from '../../../domain/records/searched-text.ts';
import type { NamedPerson } from '../../../domain/records/references.ts';
import { AvatarComponent } from '../../framework/table/avatar.component.ts';
import { ChatRoom } from './chat-room.ts';
import { ChatdetailsService } from './chatdetails-service.ts';

/** What is typed of a name, up to the cursor. */
const TAG_START = /@([\p{L}\p{M}\p{Join_C}'-]{0,30})$/u;

const tagOf = ({ f_name }: NamedPerson) => `@${f_name}`;

/** The editable text of the composer, with the member picker that "@" opens in a group. */
@Component({
  selector: 'app-message-box',
  imports: [AvatarComponent, TranslatePipe],
  templateUrl: './message-box.component.html',
  styleUrl: './message-box.component.scss',
})
export class MessageBoxComponent {
  readonly #room = inject(ChatRoom);
  readonly #service = inject(ChatdetailsService);
  #tagged: readonly NamedPerson[] = [];

  readonly entered = output<void>();
  readonly escaped = output<void>();
  readonly filePasted = output<File>();

  readonly pieces = signal<readonly Piece[]>([]);
  protected readonly divtag = viewChild.required<ElementRef<HTMLElement>>('divtag');
  protected readonly chatboxPlaceholder = signal(true);

  readonly #typedName = signal<string | undefined>(undefined);
  readonly #members = resource({
    params: this.#typedName,
    loader: ({ params }) => this.#service.members(this.#room.name, params).catch(() => []),
  });
  /** The last list stays while the next one loads. */
  readonly #found = linkedSignal<Participant[] | undefined, Participant[]>({
    source: this.#members.value,
    computation: (found, before) => found ?? before?.value ?? [],
  });
  protected readonly offered = computed(() => {
    const typed = this.#typedName();
    const matches = ({ f_name, l_name, nick_name }: Participant) =>
      searchedText([f_name, l_name, nick_name].join(' ')).includes(searchedText(typed!));
    return typed === undefined ? [] : this.#found().filter((one) => one._id !== this.#room.me && matches(one));
  });
  protected readonly active = linkedSignal({ source: this.#typedName, computation: () => 0 });
  protected readonly pictureOf = pictureOf;

  /** Those whose names are still in the text. */
  taggedUsers(): NamedPerson[] {
    return this.#tagged.filter((one) => this.pieces().some(({ isTag, text }) => isTag && text.includes(tagOf(one))));
  }

  fill(markup: string, tagged: readonly NamedPerson[] = []): void {
    const box = this.divtag().nativeElement;
    box.innerHTML = markupOf(piecesOf(markup));
    for (const tag of Array.from(box.querySelectorAll('strong'))) tag.contentEditable = 'false';
    this.#tagged = tagged;
    this.#read();
    this.DismissClick();
  }

  focus(): void {
    const box = this.divtag().nativeElement;
    box.focus({ preventScroll: true });
    getSelection()?.collapse(box, box.childNodes.length);
  }

  protected changeMessage(): void {
    this.#read();
    const { anchorNode, anchorOffset } = getSelection()!;
    const before =
      anchorNode instanceof Text && this.#room.target.groupId ? anchorNode.data.slice(0, anchorOffset) : '';
    this.#typedName.set(TAG_START.exec(before)?.[1]);
  }

  protected keyDownFunction(event: KeyboardEvent): void {
    const offered = this.offered();
    const step = { ArrowDown: 1, ArrowUp: -1 }[event.key];
    if (offered.length && step) this.#activate((this.active() + step + offered.length) % offered.length);
    else if (offered.length && ['Enter', 'Tab'].includes(event.key)) this.pick(offered[this.active()] ?? offered[0]!);
    else if (offered.length && event.key === 'Escape') this.DismissClick();
    else if (event.key === 'Escape') this.escaped.emit();
    else if (event.key === 'Enter' && !event.shiftKey) this.entered.emit();
    else return;
    event.preventDefault();
  }

  protected getPlainText(event: ClipboardEvent | DragEvent): void {
    event.preventDefault();
    const data = 'clipboardData' in event ? event.clipboardData : event.dataTransfer;
    const text = data?.getData('text/plain');
    if (data?.files[0] && !text) return this.filePasted.emit(data.files[0]);
    // Unlike a change of the nodes, this can be undone.
    document.execCommand('insertText', false, text);
  }

  protected pick({ user_profile_id, f_name, l_name }: Participant): void {
    const selection = getSelection()!;
    const { anchorNode, anchorOffset } = selection;
    const typed = anchorNode instanceof Text && TAG_START.exec(anchorNode.data.slice(0, anchorOffset));
    this.DismissClick();
    if (!typed) return;
    const member = { user_profile_id, f_name, l_name };
    const tag = Object.assign(document.createElement('strong'), {
      className: 'boldfont',
      contentEditable: 'false',
      textContent: tagOf(member),
    });
    const rest = anchorNode.splitText(typed.index);
    rest.replaceData(0, typed[0].length, ' ');
    rest.before(tag);
    selection.collapse(rest, 1);
    this.#tagged = [...this.#tagged, member];
    this.#read();
  }

  protected DismissClick(): void {
    this.#typedName.set(undefined);
  }

  #activate(place: number): void {
    this.active.set(place);
    document.getElementById(`chat-member-${place}`)?.scrollIntoView({ block: 'nearest' });
  }

  #read(): void {
    const box = this.divtag().nativeElement;
    this.pieces.set(piecesOf(box.innerHTML));
    this.chatboxPlaceholder.set(!box.textContent);
  }
}
