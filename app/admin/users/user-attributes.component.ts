/*
 * Supplies `AttributeValuesComponent` with the attribute definitions that suit the profile in the
 * surrounding form. The host's form context yields the enterprise and the chosen types, which are
 * the parameters of a resource. A change in either reads the definitions again, and `attributes`
 * is an empty list while no value is there.
 */
import { Component, computed, inject, input, resource } from '@angular/core';
import type { ManagedProfile } from '../../../domain/admin/users/user-profile.ts';
import { AttributeDefinitions } from '../../core/records/attribute-definitions.ts';
import { AttributeValuesComponent } from '../../framework/blocks/attribute-values.component.ts';
import type { Attribute } from '../../framework/blocks/attribute-values.ts';
import { DefinedAttributes } from '../../framework/blocks/defined-attributes.ts';
import { EmbeddedPartComponent } from '../../framework/forms/embedded-part.component.ts';
import type { FormContext } from '../../framework/forms/form-context.ts';
import { enterpriseIdOf } from './user-options.ts';

/** A profile's attributes: those for everybody in its enterprise, or those that refer to the types chosen in the form. */
@Component({
  selector: 'app-user-attributes',
  imports: [AttributeValuesComponent],
  template: `<app-attribute-values
    [attributes]="attributes()"
    [savedattributes]="saved()"
    [viewAttributes]="viewed()"
  />`,
})
export class UserAttributesComponent extends DefinedAttributes {
  readonly ofTypes = input(false);
  readonly #definitions = inject(AttributeDefinitions);
  readonly #host = inject(EmbeddedPartComponent);
  readonly #form = computed(() => this.#host.form().context() as unknown as FormContext<ManagedProfile>);
  readonly #enterpriseId = computed(() => enterpriseIdOf(this.#form()));
  /**
   * Joined to a string so that equal choices compare as equal: a new array with the ids 3 and 7
   * gives `3,7` again and causes no new read.
   */
  readonly #typeIds = computed(() => (this.#form().values.user_types ?? []).map((type) => type.user_type_id).join());
  readonly #read = resource({
    params: () => ({ enterpriseId: this.#enterpriseId(), ids: this.ofTypes() ? this.#typeIds() : undefined }),
    loader: async ({ params: { enterpriseId, ids } }) => {
      // Without `ofTypes` there is one request that names no type. With it there is one for each
      // id: `3,7` makes two, and no chosen type makes none.
      const references = ids === undefined ? [undefined] : ids.split(',').filter(Boolean);
      const found = await Promise.all(references.map((id) => this.#definitions.of('USERS', enterpriseId, id)));
      // With `ofTypes` only flagged definitions stay, otherwise only unflagged ones; `!!` makes a
      // missing flag count as false.
      return found.flat().filter((one) => !!one.is_field_level_attribute === (ids !== undefined));
    },
  });
  readonly isReading = this.#read.isLoading;
  protected readonly attributes = computed((): readonly Attribute[] =>
    this.#read.hasValue() ? this.#read.value() : [],
  );
}
