import { inject, Injectable } from '@angular/core';
import { attributeDefinition, type AttributeDefinition } from '../../../domain/admin/config/attribute-definition.ts';
import type { PageKind } from '../../../domain/constants/pages.ts';
import { Collections } from '../rest/collections.ts';

/** The attributes that enterprises have defined for the records of their pages. */
@Injectable({ providedIn: 'root' })
export class AttributeDefinitions {
  readonly #definitions = inject(Collections).of(attributeDefinition);

  all(page: PageKind, enterpriseId: number | string): Promise<AttributeDefinition[]> {
    return this.#definitions.pick<AttributeDefinition>([
      ['enterprise.enterprise_id', enterpriseId],
      ['page_name.page_name', page],
    ]);
  }

  /** Some hold only for records that refer to a certain other one, such as a facility type. */
  async of(page: PageKind, enterpriseId: number | string, reference?: number | string): Promise<AttributeDefinition[]> {
    return (await this.all(page, enterpriseId)).filter(
      ({ is_field_level_attribute, ref_field_value }) =>
        !is_field_level_attribute || String(ref_field_value) === String(reference),
    );
  }
}
