/*
 * Reads one registration and reshapes it into starting values for the enterprise form. An id that
 * is missing, zero or not a number gives an empty object without a request.
 */
import { inject } from '@angular/core';
import { enterpriseRegistration } from '../../domain/tenants/enterprise-registration.ts';
import { Collections } from '../core/rest/collections.ts';
import type { Values } from '../framework/forms/form-field.ts';

/** What an organisation has said of itself, for the form that makes an enterprise of it. */
export async function registrationAsEnterprise(id: string | null): Promise<Values> {
  // Injected before the first `await`, since the injection context ends there.
  const registrations = inject(Collections).of(enterpriseRegistration);
  if (!Number.parseInt(id ?? '', 10)) return {};
  const { enterprise_name, short_name, display_name, website_URL, description, apk_types, enterprise_type, enterprise_category, ...more } =
    await registrations.get(Number.parseInt(id!, 10));
  // Falsy values are left out instead of being passed on. The registration's single address
  // becomes a list of one: a label of its own would replace the enterprise name, while `primary`
  // comes last and so is true whatever the address says.
  return {
    ...Object.fromEntries(
      Object.entries({ enterprise_name, short_name, display_name, website_URL, description, apk_types, enterprise_type, enterprise_category }).filter(
        ([, value]) => value,
      ),
    ),
    email: more.address.email,
    address: [{ address_label: enterprise_name, ...more.address, primary: true }],
    contact_details: more.contact_details,
  };
}
