import { inject } from '@angular/core';
import { measuredElement, type WellnessElementRef } from '../../../domain/health/wellness-element.ts';
import { LookupNames } from '../../core/configuration/lookup-names.ts';
import { ReferenceNames } from '../../framework/references/reference-names.ts';
import { shown } from '../../framework/forms/form-field.ts';

/** What the person's language calls an element, its short name or its unit. */
export const elementText = (text?: string) => inject(ReferenceNames).text(measuredElement, text);

/** What follows from the chosen element, to read. */
export const elementFields = <T extends { wellness_element: WellnessElementRef }>() => ({
  $shortName: shown<T>('WELLNESS_ELEMENTS.WELLNESS_ELEMENT_SHORT_NAME', ({ values }) =>
    elementText(values.wellness_element?.wellness_element_short_name),
  ),
  $type: shown<T>('WELLNESS_ELEMENTS.WELLNESS_ELEMENT_TYPE', ({ values }) =>
    inject(LookupNames).lookupLanguageTranslations(values.wellness_element?.wellness_element_type?.lookup_id),
  ),
  $unit: shown<T>('WELLNESS_ELEMENTS.UNIT_OF_MEASURE', ({ values }) =>
    elementText(values.wellness_element?.unit_of_measure),
  ),
});
