/*
 * Asks the server for a pay profile's elements and amounts, and names the fields that must be
 * filled in before asking. Nothing is calculated here: the values are only gathered from the form
 * and sent along.
 */
import { inject } from '@angular/core';
import { type PayDetail, payProfile, type PayProfile } from '../../../../domain/work/workforce/pay-profile.ts';
import type { WorkPaySetting } from '../../../../domain/work/workforce/pay/pay-setting.ts';
import { Collections } from '../../../core/rest/collections.ts';
import type { FormContext } from '../../../framework/forms/form-context.ts';

/**
 * The calculate button checks these fields first and compares them again when the reply is there.
 */
export const CALCULATED_FROM = ['business_entity_name', 'pay_type', 'total_cost_to_company'] as const;

/** The server works them out from the chosen pay setting's formulas. */
export function getPayDetails({ values, enterprise, chosen }: FormContext<PayProfile>): Promise<PayDetail[]> {
  // The call to inject needs an injection context. An empty cost is sent as 0, while other empty
  // values are sent as undefined.
  return inject(Collections)
    .of(payProfile)
    .run('paydetails', {
      enterprise_id: enterprise.enterprise_id,
      business_entity_id: values.business_entity_name?.lookup_id,
      pay_type: chosen<Partial<WorkPaySetting>>('pay_type')?.pay_type?.lookup_name,
      pay_setting_id: values.pay_type?.pay_setting_id,
      ctc: values.total_cost_to_company ?? 0,
      currency: values.currency_code?.lookup_name,
    });
}
