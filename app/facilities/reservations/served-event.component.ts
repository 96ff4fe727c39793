import { Component, computed, inject } from '@angular/core';
import { MatExpansionModule } from '@angular/material/expansion';
import { RouterLink } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { BoundControl } from '../../framework/forms/bound-control.ts';
import { FieldTexts } from '../../framework/views/field-texts.ts';
import type { ServedEvent } from './served-event.ts';

/** When and where the event takes place that a new reservation is for. */
@Component({
  selector: 'app-served-event',
  imports: [MatExpansionModule, RouterLink, TranslatePipe],
  template: `
    @if (served(); as one) {
      <mat-expansion-panel expanded>
        <mat-expansion-panel-header
          >{{ one.name }} - {{ 'COMMON_FIELDS.DETAILS' | translate }}</mat-expansion-panel-header
        >
        <a [routerLink]="one.link">{{ one.name }}</a>
        <p>{{ 'RESERVATIONS.FROM_TO' | translate: one }}</p>
        @if (address()) {
          <p>{{ 'COMMON_ADDRESS_BLOCK.ADDRESS' | translate }}: {{ address() }}</p>
        }
      </mat-expansion-panel>
    }
  `,
  styles: `
    :host {
      display: block;
      margin-bottom: 16px;
    }
    a {
      font-weight: 600;
      text-decoration: underline;
    }
    p {
      margin: 4px 0 0;
    }
  `,
})
export class ServedEventComponent extends BoundControl {
  readonly #texts = inject(FieldTexts);
  protected readonly served = computed(() => this.field().value() as ServedEvent | undefined);
  protected readonly address = computed(() => {
    const { address_line1, city, country, ZIP } = this.served()?.address ?? {};
    return [address_line1, city, this.#texts.ofValue(country, 'lookup').text, ZIP].filter(Boolean).join(', ');
  });
}
