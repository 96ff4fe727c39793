/*
 * Provides the create button of the people lists. It settles on an enterprise first, from the
 * context or through a dialog, and then navigates to the create form with that ID in its path.
 */
import { inject } from '@angular/core';
import { Router } from '@angular/router';
import { enterprise } from '../../../domain/admin/tenants/enterprise.ts';
import { Collections } from '../../core/rest/collections.ts';
import { FormDialogs } from '../../framework/forms/form-dialogs.ts';
import type { HeaderAction } from '../../framework/lists/list-declaration.ts';

/** Opens the form for a new person, of the type `page` if one is given. The platform is asked for the enterprise. */
export const creatingUser = <T>(page?: 'ATHLETES' | 'COACHES'): HeaderAction<T> => ({
  label: 'COMMON_BUTTONS.BUTTON_CREATE',
  icon: 'plus',
  right: ['USERS', 'CREATE'],
  async run({ enterprise: { enterprise_id } }) {
    // All are injected before the first `await`, after which the injection context is gone.
    const [router, forms, enterprises] = [inject(Router), inject(FormDialogs), inject(Collections).of(enterprise)];
    const options = async () => (await enterprises.pick([], true)).filter(({ ID }) => ID !== 0);
    const asked = () =>
      forms.ask<{ id: number }>({
        title: 'USERS.IN_WHICH_ENTERPRISE',
        layout: [{ name: 'id', label: 'COMMON_PAGE_TITLES.ENTERPRISE', control: 'search', required: true, options }],
      });
    // An ID of 0 counts as no enterprise, so the dialog opens, and its options leave out 0 too.
    const id = enterprise_id || (await asked())?.id;
    // A cancelled dialog gives no ID, and the person stays where they are.
    if (id) await router.navigate(['/users/users', id, 'create'], { queryParams: { page } });
    return false;
  },
});
