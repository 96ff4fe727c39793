import { Injectable } from '@angular/core';

const APP_TITLE = 'Tavrin';

/** The window's title is the open page's main heading, so no page has to set it. */
@Injectable({ providedIn: 'root' })
export class WindowTitle {
  #notice?: string;

  /** Headings change after a navigation too, when their record or another language arrives. */
  follow(root: HTMLElement): () => void {
    const observer = new MutationObserver(() => this.#update());
    observer.observe(root, { subtree: true, childList: true, characterData: true });
    return () => observer.disconnect();
  }

  /** Shows a notice, such as an incoming call, in place of the title; without one, the title is back. */
  announce(notice?: string): void {
    this.#notice = notice;
    this.#update();
  }

  #update(): void {
    const heading = document.querySelector('h1')?.textContent.replace(/\s+/g, ' ').trim();
    const title = this.#notice ?? (heading ? `${heading} · ${APP_TITLE}` : APP_TITLE);
    if (document.title !== title) document.title = title;
  }
}
