import { Component, computed } from '@angular/core';
import type { Facility } from '../../../domain/facilities/sites/facility.ts';
import { BoundControl } from '../../framework/forms/bound-control.ts';

/** What the chosen facility has to offer; it is changed on the facility's own page. */
@Component({
  selector: 'app-facility-attributes',
  template: `
    <dl>
      @for (attribute of attributes(); track $index) {
        <div>
          <dt>{{ attribute.attribute_name }}</dt>
          <dd>{{ attribute.attribute_values.join(', ') }}</dd>
        </div>
      }
    </dl>
  `,
  styles: `
    dl {
      display: grid;
      grid-template-columns: repeat(auto-fill, minmax(min(100%, 300px), 1fr));
      gap: 16px 24px;
      margin: 0;
    }
    dt {
      color: var(--muted-text-color);
      font-size: 0.8125rem;
    }
    dd {
      margin: 2px 0 0;
    }
  `,
})
export class FacilityAttributesComponent extends BoundControl {
  protected readonly attributes = computed(() => this.field().value() as Facility['facilityTypeAttributes']);
}
