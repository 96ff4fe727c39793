/*
 * Shows an avatar beside a name for whatever the `of` hook returns. The hook is followed through
 * the form of the bound field, and nothing is drawn while it returns undefined.
 */
import { Component, computed, input } from '@angular/core';
import { BoundControl } from '../../framework/forms/bound-control.ts';
import type { Hook } from '../../framework/forms/form-context.ts';
import { AvatarComponent } from '../../framework/table/avatar.component.ts';

export interface Portrait {
  readonly name: string;
  readonly picture?: string;
}

/** The picture and the name of whom or what a form is about. */
@Component({
  selector: 'app-portrait-field',
  imports: [AvatarComponent],
  styles: `
    :host {
      display: flex;
      align-items: center;
      gap: 16px;
      margin-bottom: 16px;
      font-weight: 600;
    }
    app-avatar {
      width: 72px;
      height: 72px;
      font-size: 1.5rem;
    }
  `,
  template: `
    @if (shown(); as shown) {
      <app-avatar [picture]="shown.picture" [name]="shown.name" />
      <span>{{ shown.name }}</span>
    }
  `,
})
export class PortraitFieldComponent extends BoundControl {
  readonly of = input.required<Hook<Portrait | undefined>>();
  /**
   * Being computed, the portrait is worked out again when the hook, or a signal read while
   * following it, changes.
   */
  protected readonly shown = computed(() => this.field().form().follow(this.of()));
}
