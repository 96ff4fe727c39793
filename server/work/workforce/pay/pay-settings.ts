/*
 * Keeps pay settings, whose elements and formulas say how a cost to company is split into pay. A
 * new setting is tried out before it is stored, and its names and links between elements are
 * filled in. Pay profiles use IN_FORCE and computePayDetails from here, so they calculate by the
 * same formulas as the trial.
 */
import { future, past } from '../../../../domain/records/criteria.ts';
import type { PayDetail } from '../../../../domain/work/workforce/pay-profile.ts';
import { FORMULA_FAULTS, FormulaFault } from '../../../../domain/work/workforce/pay/pay-formula.ts';
import { payDetailsOf, paySetting, relatedTo } from '../../../../domain/work/workforce/pay/pay-setting.ts';
import { ruleBroken } from '../../../engine/http/refusal.ts';
import { collection } from '../../../engine/records/collection.ts';
import { lookupNames } from '../../../engine/records/lookup-names.ts';

/** New formulas are tried with an amount that is unlikely to make a divisor zero by chance. */
const TRIAL_COST = 123_456.78;

/** Without elements there is nothing to work a person's pay out from. */
export const IN_FORCE = {
  effective_start_date: { not: future },
  effective_end_date: { not: past },
  'pay_elements.element_name': { set: true },
} as const;

/**
 * Turns a fault in a formula into a refusal that names the kind and the subject; other errors pass
 * through unchanged.
 */
export function computePayDetails(...given: Parameters<typeof payDetailsOf>): PayDetail[] {
  try {
    return payDetailsOf(...given);
  } catch (error) {
    throw error instanceof FormulaFault ? ruleBroken(FORMULA_FAULTS[error.kind], error.kind, error.subject) : error;
  }
}

export default collection(paySetting, {
  access: { remove: 'nobody' },
  pick: { where: IN_FORCE, fields: ['pay_type'], sort: '_id$-1' },
  async beforeWrite({ draft, work, before }) {
    if (before) return;
    const elements = draft.pay_elements ?? [];
    // The result is dropped; the call is there to throw on a faulty formula.
    computePayDetails(elements, TRIAL_COST);
    const groups = elements.map(({ element_group }) => element_group);
    const nameOf = await lookupNames([draft.pay_type, ...groups], draft.enterprise!, 'en', work);
    draft.pay_type_name = nameOf(draft.pay_type!);
    // Links are rebuilt from the setting's own elements. If element 3 lists 1, 3 and 9 and there
    // is no 9, only 1 remains.
    draft.pay_elements = elements.map((element) => ({
      ...element,
      element_group_Name: nameOf(element.element_group),
      related_elements: elements
        .filter((other) => other !== element)
        .filter(({ element_id }) => element.related_elements?.some?.((one) => one.element_id === element_id))
        .map(relatedTo),
    }));
  },
});
