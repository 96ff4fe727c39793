import { inject } from '@angular/core';
import type { Contract } from '../../../../domain/admin/tenants/billing/contract.ts';
import { valueAt } from '../../../../domain/records/paths.ts';
import { coreFor, type CoreOf } from '../../../../domain/records/record-core.ts';
import { currencies } from '../../../framework/field-groups/currency-options.ts';
import { isOn } from '../../../framework/actions/presets.ts';
import type { RecordAction } from '../../../framework/actions/record-action.ts';
import { attachments } from '../../../framework/files/attachments.ts';
import { inSection } from '../../../framework/kinds/in-section.ts';
import { type Kind, kind, type KindDeclaration } from '../../../framework/kinds/kind.ts';
import { DatesService } from '../../../core/dates/dates-service.ts';
import { Collections } from '../../../core/rest/collections.ts';
import type { PartyPages } from './party-pages.ts';

interface ContractPages<T> extends PartyPages<T> {
  readonly track: 'CONTRACT' | 'CLIENT_CONTRACT';
  /** What only this party's contracts ask for; it stands after the contract's type. */
  readonly terms?: KindDeclaration<T>['fields'];
  readonly start?: NonNullable<KindDeclaration<T>['create']>['start'];
}

/** Contracts are switched by a PUT, where the presets send a PATCH. Bills are raised for what they say from then on. */
export const switchContract = <T extends Contract>(): RecordAction<T> => ({
  send: (contract, { kind: { core } }, _answers, seen) =>
    inject(Collections)
      .of(core)
      .update(
        contract._id,
        { is_enabled: !isOn(contract), enterprise: contract.enterprise },
        undefined,
        isOn(contract) ? undefined : seen,
      ),
});

/** The list, forms and view of one party's contracts. */
export function contractPages<T extends Contract>(core: CoreOf<T>, pages: ContractPages<T>): Kind<Contract> {
  const { track, columns, links, party, terms, start, amountRule, ...own } =
    pages as unknown as ContractPages<Contract>;
  const partyName = (contract: Contract) => String(valueAt(contract, party.name));
  return kind(coreFor<Contract>(core), {
    fields: {
      [party.name]: { label: party.label, control: 'shown' },
      contract_name: { label: 'CONTRACTS.CONTRACT_NAME' },
      contract_number: { label: 'CONTRACTS.CONTRACT_NUMBER', in: ['edit', 'view'], locked: true },
      contract_type: { label: 'COMMON_FIELDS.TYPE' },
      ...terms,
      payment_terms: { label: 'CONTRACTS.PAYMENT_TERMS' },
      amount_per_period: { label: 'CONTRACTS.AMOUNT_PER_PERIOD' },
      currency_code: { label: 'COMMON_FIELDS.CURRENCY', options: currencies },
      description: { label: 'COMMON_FIELDS.DESCRIPTION' },
      ...inSection<Contract>('CONTRACTS.VALIDITY', {
        start_date: { label: 'COMMON_FIELDS.START_DATE' },
        end_date: { label: 'COMMON_FIELDS.END_DATE' },
        is_enabled: { label: 'COMMON_FIELDS.ENABLED' },
      }),
      $attachments: attachments({ objectType: core.page! }),
    },
    list: {
      columns,
      links,
      track: `${track}_LIST`,
      tiles: true,
      lines: ['contract_name', ['contract_number', 'contract_type'], ['start_date', 'end_date']],
    },
    create: {
      track: `${track}_CREATE`,
      order: amountRule && [amountRule],
      start: async (context) => {
        const today = inject(DatesService).today();
        return { start_date: today, end_date: today, ...(await start?.(context)) };
      },
    },
    edit: {
      track: `${track}_EDIT`,
      title: partyName,
      body: ({ record }) => ({ enterprise: record?.enterprise }),
    },
    view: { track: `${track}_VIEW`, title: partyName },
    ...own,
  });
}
