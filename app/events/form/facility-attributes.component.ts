import { Component, computed, inject, resource } from '@angular/core';
import type { Facility } from '../../../domain/facilities/sites/facility.ts';
import { AttributeDefinitions } from '../../core/records/attribute-definitions.ts';
import { AttributeValuesComponent } from '../../framework/blocks/attribute-values.component.ts';
import { BoundControl } from '../../framework/forms/bound-control.ts';

/** What the chosen facility has to offer; it is changed on the facility's own page. */
@Component({
  selector: 'app-facility-attributes',
  imports: [AttributeValuesComponent],
  template: `
    @if (!definitions.isLoading()) {
      <app-attribute-values
        [attributes]="definitions.hasValue() ? definitions.value() : []"
        [viewAttributes]="attributes()"
      />
    }
  `,
})
export class FacilityAttributesComponent extends BoundControl {
  readonly #definitions = inject(AttributeDefinitions);
  protected readonly attributes = computed(() => this.field().value() as Facility['facilityTypeAttributes']);
  protected readonly definitions = resource({
    params: () => this.field().form().place().enterprise.enterprise_id,
    loader: ({ params }) => this.#definitions.all('FACILITIES', params),
  });
}
