import { inject, Injectable } from '@angular/core';
import { MatSnackBar } from '@angular/material/snack-bar';
import { TranslateService } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';

const SUCCESS_MS = 3000;
const WARNING_MS = 5000;
const STEP_MS = 250;
/** Two sentences take longer to read than a success is shown. */
const MS_A_LETTER = 50;

/** Toasts; they outlive the page that showed them. */
@Injectable({ providedIn: 'root' })
export class UiUtilsService {
  readonly #bar = inject(MatSnackBar);
  readonly #translate = inject(TranslateService);
  #last: Promise<unknown> = Promise.resolve();

  /** A translation key, or a text that is already translated. */
  displaytoastMessage(message: string): void {
    this.#show(message, 'notice-success', SUCCESS_MS);
  }
  /** Leaves a toast that is still being read in sight. */
  async displayNextMessage(message: string): Promise<void> {
    await this.#last;
    this.displaytoastMessage(message);
  }
  displayWarningMessage(message: string): void {
    this.#show(message, 'notice-warning', WARNING_MS);
  }
  displayCallOrangeMessage(message: string): void {
    this.#show(message, 'notice-call', WARNING_MS);
  }
  /** In the middle of the screen, for as long as the caller says. */
  displayNotice(message: string, duration: number): void {
    this.#show(message, 'notice-primary', duration);
  }
  dismissToastMessage(): void {
    this.#bar.dismiss();
  }

  /** The first page may have something to say before its texts are there. */
  #show(message: string, panelClass: string, duration: number): void {
    if (message) this.#translate.get(message).subscribe((text: string) => this.#open(text, panelClass, duration));
  }

  #open(text: string, panelClass: string, duration: number): void {
    const toast = this.#bar.open(text, undefined, {
      panelClass,
      // Dialogs and sheets have their buttons at the bottom, and a phone its keyboard.
      verticalPosition: document.querySelector('mat-dialog-container, mat-bottom-sheet-container, .keyboard-is-open')
        ? 'top'
        : 'bottom',
      politeness: panelClass === 'notice-success' ? 'polite' : 'assertive',
    });
    // While a slow device draws the page that follows, nobody can read it: that time counts as one step.
    let left = Math.max(duration, text.length * MS_A_LETTER) / STEP_MS;
    const steps = setInterval(() => --left <= 0 && toast.dismiss(), STEP_MS);
    this.#last = firstValueFrom(toast.afterDismissed()).then(() => clearInterval(steps));
  }
}
