import { inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import {
  BY_ADDRESS,
  BY_LANGUAGE,
  completedRule,
  type DeliveryRule,
  isBy,
} from '../../../domain/commerce/delivery-rule.ts';
import { enterpriseFolder, PublishedFiles } from '../../core/configuration/published-files.ts';
import type { FormContext } from '../../framework/forms/form-context.ts';
import type { Options } from '../../framework/forms/form-field.ts';
import { lineTable } from '../../framework/lines/lines-declaration.ts';

type Context = FormContext<DeliveryRule>;

const RULES = 'SPONSOR_DELIVERY_RULES';
const LABELS = {
  variable: `${RULES}.DELIVERY_RULE_VARIABLE`,
  value: `${RULES}.SPONSOR_DELIVERY_RULE_VALUE`,
  total: `${RULES}.SPONSOR_BANNER_VIEWS_TOTAL`,
  session: `${RULES}.SPONSOR_BANNER_VIEWS_PER_SESSION`,
  reset: `${RULES}.RESET_VIEW_COUNTERS_AFTER`,
};
const ENTERED = ['create', 'edit'] as const;

const tests =
  (variable: string) =>
  ({ values }: Context) =>
    isBy(variable)(values);
const completed = ({ values }: Context) => completedRule(values as DeliveryRule);
const languages = ({ enterprise }: Context) =>
  inject(PublishedFiles).getDynamicJsonByPath<Options>(enterpriseFolder(enterprise.enterprise_id), 'languages.json');
const resetPart = (unit: string) => ({ label: `${RULES}.RESET_${unit}`, in: ENTERED });

/** The rules of a banner, or of a banner's time in a campaign. */
export const deliveryRuleLines = <T extends { delivery_rules?: DeliveryRule[] }>() =>
  lineTable<DeliveryRule, T>({
    label: 'COMMON_PAGE_TITLES.SPONSOR_DELIVERY_RULES',
    name: `${RULES}.RULE`,
    fields: {
      delivery_rule_variable: { label: LABELS.variable, control: 'search', fixed: ['edit'] },
      ipaddress_options: {
        label: 'COMMON_FIELDS.CLIENT_IP_ADDRESS',
        pick: 0,
        fixed: ['edit'],
        when: tests(BY_ADDRESS),
      },
      ipaddress: { label: LABELS.value, in: ENTERED, when: tests(BY_ADDRESS) },
      language_options: { label: 'COMMON_FIELDS.CLIENT_LANGUAGE', pick: 0, fixed: ['edit'], when: tests(BY_LANGUAGE) },
      languages: {
        label: LABELS.value,
        control: 'multi',
        options: languages,
        store: ({ ID }) => ({ language_id: ID }),
        in: ENTERED,
        when: tests(BY_LANGUAGE),
      },
      delivery_rule_value_display: {
        label: LABELS.value,
        in: ['view'],
        view: { text: (context) => completed(context).delivery_rule_value_display },
      },
      limit_banner_views_total: { label: LABELS.total },
      limit_banner_views_per_session: { label: LABELS.session },
      reset_hour_counters_after: resetPart('HOURS'),
      reset_min_counters_after: resetPart('MINUTES'),
      reset_sec_counters_after: resetPart('SECONDS'),
      reset_view_counters_after: {
        label: LABELS.reset,
        in: ['view'],
        view: { text: (context) => String(completed(context).reset_view_counters_after) },
      },
    },
    columns: [
      'delivery_rule_variable',
      'delivery_rule_value_display',
      'limit_banner_views_total',
      'limit_banner_views_per_session',
      'reset_view_counters_after',
    ],
    phone(text) {
      const texts = inject(TranslateService);
      const line = (label: string, field: keyof DeliveryRule) => `${texts.instant(label)}: ${text(field)}`;
      return [
        line(LABELS.variable, 'delivery_rule_variable'),
        `${line(LABELS.total, 'limit_banner_views_total')}; ${line(LABELS.session, 'limit_banner_views_per_session')}`,
        line(LABELS.reset, 'reset_view_counters_after'),
      ];
    },
    start: ({ values }) => ({
      languages: values.delivery_rules?.findLast((rule) => rule.languages?.length)?.languages,
    }),
    reopened: completedRule,
    bodyClass: 'modale-popup-open',
    ids: { ADD: { dialog: 'deliveryRulesAddPopup' }, EDIT: { dialog: 'deliveryRulesEditPopup' }, VIEW: {} },
  });
