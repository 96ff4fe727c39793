/*
 * Holds what stars and star profiles share: the status declaration, the reason fields and the
 * picture path.
 */
import type { StarStatus } from '../../../../domain/social/profiles/star-profile.ts';
import type { KindField } from '../../../framework/forms/form-declaration.ts';
import type { StatusDeclaration } from '../../../framework/kinds/kind.ts';

export const starStatus: StatusDeclaration = {
  statuses: 'STAR_PROFILE_STATUSES',
  reasons: 'REASONS_STAR_PROFILE',
  pickFirst: true,
  toast: 'TOAST_SUCCESS_EDIT',
};

/**
 * `reason_activate` gets the label `COMMON_FIELDS.REASON_ACTIVATE`; the field belongs to the view
 * and shows only when filled.
 */
const reason = <T extends StarStatus>(name: 'reason_activate' | 'reason_inactivate'): KindField<T> => ({
  label: `COMMON_FIELDS.${name.toUpperCase()}`,
  in: ['view'],
  when: ({ values }) => !!values[name],
});

export const reasonFields = <T extends StarStatus>() => ({
  reason_activate: reason<T>('reason_activate'),
  reason_inactivate: reason<T>('reason_inactivate'),
});

/**
 * Without a file name no path is built; `a` and `b.png` give `a/b.png`.
 */
export const starPicture = ({
  star_image_path,
  star_image_name,
}: {
  star_image_path?: string;
  star_image_name?: string;
}) => star_image_name && `${star_image_path}/${star_image_name}`;
