import { inject, Injectable, Injector, type Type } from '@angular/core';
import { MatDialog, type MatDialogConfig, type MatDialogRef, MatDialogState } from '@angular/material/dialog';
import { NavigationEnd, NavigationStart, Router } from '@angular/router';
import { TranslateService } from '@ngx-translate/core';
import { filter, firstValueFrom, merge, switchMap, take, takeUntil } from 'rxjs';
import type { Question } from './confirm-dialog.component.ts';
import { ENTERED } from './entered.ts';
import { LastPress } from './menu-place.ts';

/** Confirmations and dialogs, loaded lazily with the first one. */
@Injectable({ providedIn: 'root' })
export class Dialogs {
  readonly #dialog = inject(MatDialog);
  readonly #injector = inject(Injector);
  /** Those in which something was entered, but for forms, which know it themselves. */
  readonly #entered = new Set<MatDialogRef<unknown>>();

  constructor() {
    inject(LastPress);
  }

  /** An open dialog holds what would be lost with it. */
  hasInput(): boolean {
    return [...this.#entered].some((dialog) => dialog.getState() === MatDialogState.OPEN);
  }

  /** True only for a clear yes: closing the dialog in any other way is a no. */
  async confirm(question: Question | string): Promise<boolean> {
    const { ConfirmDialogComponent } = await import('./confirm-dialog.component.ts');
    const data: Question = typeof question === 'string' ? { text: question } : question;
    // A dialog without a title is named by its text.
    const ariaLabel =
      data.title || !data.text ? null : (this.#injector.get(TranslateService).instant(data.text) as string);
    return (await this.open<boolean>(ConfirmDialogComponent, { data, ariaLabel, width: '420px' })) === true;
  }

  /** A message with a single button. */
  async alert(text: string): Promise<void> {
    await this.confirm({ text, yes: 'COMMON_BUTTONS.BUTTON_CLOSE', no: '' });
  }

  open<Result>(component: Type<unknown>, config?: MatDialogConfig): Promise<Result | undefined> {
    const dialog = this.#dialog.open<unknown, unknown, Result>(component, {
      maxWidth: '96vw',
      // A list of options that is opened at once would be placed by the moving dialog.
      enterAnimationDuration: 0,
      // The browser's Back would close it before anybody has asked about what was entered.
      closeOnNavigation: false,
      ...config,
    });
    if (!dialog.disableClose) this.#keepInput(dialog);
    this.#closeWithPage(dialog);
    return firstValueFrom(dialog.afterClosed());
  }

  /** Asks before what was typed is dropped. */
  mayDrop(): Promise<boolean> {
    return this.confirm('COMMON_CONFIRM_MESSAGES.CONFIRM_LEAVE_UNSAVED');
  }

  closeAll(): void {
    this.#dialog.closeAll();
  }

  /** The browser's Back and Forward take the page away below a dialog. */
  #closeWithPage(dialog: MatDialogRef<unknown>): void {
    const { events } = this.#injector.get(Router);
    events
      .pipe(
        filter((event) => event instanceof NavigationStart && event.navigationTrigger === 'popstate'),
        switchMap(() => events.pipe(filter((event) => event instanceof NavigationEnd))),
        take(1),
        takeUntil(dialog.afterClosed()),
      )
      .subscribe(() => dialog.close());
  }

  /** Once something was entered, Escape and a press beside the dialog ask first. */
  #keepInput(dialog: MatDialogRef<unknown>): void {
    const host = dialog.componentRef?.location.nativeElement as HTMLElement | undefined;
    const askFirst = () => {
      dialog.disableClose = true;
      this.#entered.add(dialog);
      dialog.afterClosed().subscribe(() => this.#entered.delete(dialog));
      merge(dialog.backdropClick(), dialog.keydownEvents().pipe(filter(({ key }) => key === 'Escape'))).subscribe(
        async () => (await this.mayDrop()) && dialog.close(),
      );
    };
    host?.addEventListener(ENTERED, askFirst, { once: true });
  }
}
