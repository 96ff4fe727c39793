/*
 * Draws a status line that names the event held by the bound form field, and draws nothing while
 * the field is null. The template reads a single computed signal, so the line follows the field's
 * value.
 */
import { Component, computed } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { Event } from '../../../domain/events/event.ts';
import { BoundControl } from '../../framework/forms/bound-control.ts';

/** Tells which event holds the chosen facility at the chosen time. */
@Component({
  selector: 'app-facility-notice',
  imports: [TranslatePipe],
  template: `
    @if (holder(); as event) {
      <p role="status">
        {{ 'COMMON_PAGE_TITLES.FACILITY' | translate }} <b>{{ event.facility?.facility_name }}</b>
        {{ 'COMMON_TOAST_MESSAGES.SELECTED_FACILITY_RESERVED' | translate }} <b>{{ event.event_name }}</b> ({{
          'COMMON_PAGE_TITLES.EVENT' | translate
        }})
      </p>
    }
  `,
  styles: `
    p {
      margin: 0;
      padding: 8px 12px;
      border-inline-start: 3px solid var(--danger-color);
      background: var(--table-header-bg-color);
    }
  `,
})
export class FacilityNoticeComponent extends BoundControl {
  /**
   * The cast is not checked at run time, so the field must hold an event or null. An event without
   * a facility still shows its own name, because the template reads facility with a question mark.
   */
  protected readonly holder = computed(() => this.field().value() as Event | null);
}
