import { inject, Injectable } from '@angular/core';
import type { Subscription } from 'rxjs';
import { TextForms } from '../texts/text-forms.ts';
import { InAppNotices } from './in-app-notices.ts';

interface Notice {
  readonly title?: string;
  readonly messagesData?: { readonly message?: string };
}

/** Hands notices to the browser while nobody looks at the app. People are asked for it when there is something to tell. */
@Injectable({ providedIn: 'root' })
export class BrowserNotifications {
  readonly #notices = inject(InAppNotices);
  readonly #texts = inject(TextForms);
  #listening?: Subscription;

  getnotifications(): void {
    if (!('Notification' in globalThis)) return;
    this.#listening ??= this.#notices.getObservable().subscribe((notice) => void this.#tell(notice as Notice));
  }

  async #tell({ title = document.title, messagesData }: Notice): Promise<void> {
    if (Notification.permission === 'default') await Notification.requestPermission();
    if (document.hidden && Notification.permission === 'granted') new Notification(title, { body: this.#texts.strip(messagesData?.message ?? '') });
  }
}
