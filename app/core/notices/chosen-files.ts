import { DestroyRef, inject } from '@angular/core';
import { SpokenNotices } from './spoken-notices.ts';

/** Tells screen readers which files were chosen: the window for it closes without a word. */
export function announceChosenFiles(): void {
  const notices = inject(SpokenNotices);
  const listeners = new AbortController();
  const announce = ({ target }: Event) => {
    const { files } = target as HTMLInputElement;
    if (!files?.length) return;
    const names = Array.from(files, ({ name }) => name).join(', ');
    notices.say('COMMON_FIELDS.FILES_CHOSEN', { names });
  };
  // Its control empties the field at once.
  document.addEventListener('change', announce, { capture: true, signal: listeners.signal });
  inject(DestroyRef).onDestroy(() => listeners.abort());
}
