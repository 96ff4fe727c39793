/*
 * Turns a stored registration into start values for the enterprise form, including a downloaded
 * copy of its icon as a file. Without a usable id the result is empty, so the form can open blank.
 */
import { inject } from '@angular/core';
import { enterpriseRegistration } from '../../../domain/admin/tenants/enterprise-registration.ts';
import { Collections } from '../../core/rest/collections.ts';
import { MediaUrls } from '../../core/sync/media-urls.ts';
import type { Values } from '../../framework/forms/form-field.ts';

/** The new enterprise gets a copy, as if it had been picked in the form. Without it the form is still of use. */
async function pictureAt(address: string, name: string): Promise<File | undefined> {
  // A failed request ends as undefined instead of an exception, and the next line treats an error
  // status alike.
  const reply = await fetch(address).catch(() => undefined);
  if (!reply?.ok) return undefined;
  const picture = await reply.blob();
  return new File([picture], name, { type: picture.type });
}

/** Maps a registration to the start values of the enterprise form. */
export async function registrationAsEnterprise(id: string | null): Promise<Values> {
  // inject() works only while the function still runs synchronously, so both calls must stay ahead
  // of the first await.
  const registrations = inject(Collections).of(enterpriseRegistration);
  const media = inject(MediaUrls);
  // null, 'abc' and '0' all end here, while '12' goes on as 12.
  if (!Number.parseInt(id ?? '', 10)) return {};
  const {
    _id: registration_id,
    enterprise_name,
    short_name,
    display_name,
    website_URL,
    description,
    apk_types,
    enterprise_type,
    enterprise_category,
    ...more
  } = await registrations.get(Number.parseInt(id!, 10));
  const { enterprise_icon_file_path: folder, enterprise_icon: name } = more;
  // Empty values are filtered out rather than passed on. In the address, a label of its own
  // replaces the enterprise's name, but primary is true in any case, because it is spread last.
  return {
    registration_id,
    ...(folder && name && { enterprise_icon_file_path: await pictureAt(media.imageManipulation(folder, name), name) }),
    ...Object.fromEntries(
      Object.entries({
        enterprise_name,
        short_name,
        display_name,
        website_URL,
        description,
        apk_types,
        enterprise_type,
        enterprise_category,
      }).filter(([, value]) => value),
    ),
    email: more.address.email,
    address: [{ address_label: enterprise_name, ...more.address, primary: true }],
    contact_details: more.contact_details,
  };
}
