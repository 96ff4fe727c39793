import type { FieldPath } from '../../../../domain/records/fields.ts';
import type { FormRule } from '../../../framework/forms/form-context.ts';
import type { KindDeclaration } from '../../../framework/kinds/kind.ts';
import type { ListDeclaration } from '../../../framework/lists/list-declaration.ts';

/** What sets the pages of one party's contracts or bills apart. */
export interface PartyPages<T>
  extends
    Omit<KindDeclaration<T>, 'fields' | 'list' | 'create' | 'edit' | 'view'>,
    Pick<ListDeclaration<T>, 'columns' | 'links'> {
  /** Asked before the fields of the form that takes the amount. */
  readonly amountRule?: FormRule<T>;
  /** Where a record keeps the party's name, which its pages show first. */
  readonly party: { readonly name: FieldPath<T>; readonly label: string };
}
