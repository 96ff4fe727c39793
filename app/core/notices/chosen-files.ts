import { LiveAnnouncer } from '@angular/cdk/a11y';
import { DestroyRef, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';

/** Tells screen readers which files were chosen: the window for it closes without a word. */
export function announceChosenFiles(): void {
  const announcer = inject(LiveAnnouncer);
  const texts = inject(TranslateService);
  const listeners = new AbortController();
  const announce = ({ target }: Event) => {
    const { files } = target as HTMLInputElement;
    if (!files?.length) return;
    const names = Array.from(files, ({ name }) => name).join(', ');
    void announcer.announce(texts.instant('COMMON_FIELDS.FILES_CHOSEN', { names }) as string);
  };
  // Its control empties the field at once.
  document.addEventListener('change', announce, { capture: true, signal: listeners.signal });
  inject(DestroyRef).onDestroy(() => listeners.abort());
}
