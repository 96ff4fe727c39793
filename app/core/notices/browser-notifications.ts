import { inject, Injectable } from '@angular/core';
import type { Subscription } from 'rxjs';
import { PushTokens } from '../platform/push-tokens.ts';
import { TextForms } from '../texts/text-forms.ts';
import { InAppNotices } from './in-app-notices.ts';

interface Notice {
  readonly title?: string;
  readonly messagesData?: { readonly message?: string };
}

/** Shows browser notifications while the app is hidden. Permission is requested with the first one. */
@Injectable({ providedIn: 'root' })
export class BrowserNotifications {
  readonly #notices = inject(InAppNotices);
  readonly #push = inject(PushTokens);
  readonly #texts = inject(TextForms);
  #listening?: Subscription;

  getnotifications(): void {
    if (this.#listening || !('Notification' in globalThis)) return;
    this.#listening = this.#notices.getObservable().subscribe((notice) => void this.#tell(notice as Notice));
  }

  async #tell({ title = document.title, messagesData }: Notice): Promise<void> {
    if (Notification.permission === 'default') await this.#push.ask();
    if (document.hidden && Notification.permission === 'granted')
      new Notification(title, { body: this.#texts.strip(messagesData?.message ?? '') });
  }
}
