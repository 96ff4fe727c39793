import { afterNextRender, Component, type ElementRef, inject, signal, viewChild } from '@angular/core';
import { CHAT_BOT } from '../../core/environment.ts';
import { TranslatePipe } from '@ngx-translate/core';

/** Finds an element by id or class, also inside the widget's shadow roots. */
function findInside(root: ParentNode, name: string): HTMLElement | undefined {
  for (const element of root.querySelectorAll<HTMLElement>('*')) {
    if (element.id === name || element.classList.contains(name)) return element;
    const found = element.shadowRoot && findInside(element.shadowRoot, name);
    if (found) return found;
  }
  return undefined;
}

/** The launcher's places: in its corner, or tucked against the edge. */
const IN_CORNER = 'bottom:0vh;right:0px';
const TUCKED = 'bottom:40px;right:-50px;transform:rotate(270deg)';

/** The third-party chat-bot, and the icons that hide and restore its launcher. */
@Component({
  selector: 'app-chat-bot',
  imports: [TranslatePipe],
  template: `
    <button
      type="button"
      id="chatbot-action-icons-right"
      [attr.style]="right()"
      [attr.aria-label]="'SHELL.CHAT_BOT_HIDE' | translate"
      (click)="AnimateChatIconright()"
    >
      <i class="fas fa-chevron-right" aria-hidden="true"></i>
    </button>
    <button
      type="button"
      id="chatbot-action-icons-bottom"
      [attr.style]="bottom()"
      [attr.aria-label]="'SHELL.CHAT_BOT_SHOW' | translate"
      (click)="AnimateChatIconbottom()"
    >
      <i class="fas fa-chevron-left" aria-hidden="true"></i>
    </button>
    <div #place (click)="widgetIconReset()"></div>
  `,
  styles: `
    button {
      position: fixed;
      inset: auto 40px 40px auto;
      z-index: 800;
      width: 32px;
      height: 32px;
      border: 0;
      border-radius: 50%;
      background: var(--button-primary-bg-color);
      color: var(--button-primary-text-color);
    }
  `,
})
export class ChatBotComponent {
  readonly #bot = inject(CHAT_BOT);
  protected readonly place = viewChild.required<ElementRef<HTMLElement>>('place');
  protected readonly right = signal('display:block;bottom:40px;right:40px');
  protected readonly bottom = signal('display:none');

  constructor() {
    afterNextRender(() => {
      const bot = this.#bot;
      if (!bot) return;
      const widget = document.createElement(bot.element);
      for (const [name, value] of Object.entries(bot.attributes ?? {})) widget.setAttribute(name, value);
      this.place().nativeElement.append(widget);
      if (!customElements.get(bot.element))
        document.head.append(Object.assign(document.createElement('script'), { src: bot.script, async: true }));
    });
  }

  AnimateChatIconright(): void {
    this.#set('display:none', 'display:block;bottom:80px;right:-12px', TUCKED);
  }
  AnimateChatIconbottom(): void {
    this.#set('display:block;bottom:40px;right:40px', 'display:none', IN_CORNER);
  }
  widgetIconReset(): void {
    const isOpen = this.place().nativeElement.firstElementChild?.hasAttribute('expand') === true;
    this.#set(isOpen ? 'display:none' : 'display:block', 'display:none', IN_CORNER);
    findInside(this.place().nativeElement, 'chat-wrapper')?.setAttribute('style', isOpen ? 'height:70%' : 'height:0');
  }

  #set(right: string, bottom: string, launcher: string): void {
    this.right.set(right);
    this.bottom.set(bottom);
    findInside(this.place().nativeElement, 'widgetIcon')?.setAttribute('style', launcher);
  }
}
