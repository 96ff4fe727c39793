import { type Language, LANGUAGES } from '../admin/config/languages.ts';
import { lines, list, lookup, number, text } from '../records/fields.ts';
import type { LookupRef } from '../records/references.ts';

/** What a person enters of a rule. */
export interface EnteredRule {
  delivery_rule_variable: LookupRef;
  ipaddress_options?: LookupRef;
  language_options?: LookupRef;
  ipaddress?: string;
  languages?: readonly Pick<Language, 'language_id'>[];
  limit_banner_views_total: number;
  limit_banner_views_per_session: number;
  reset_hour_counters_after: number;
  reset_min_counters_after: number;
  reset_sec_counters_after: number;
}

/** Caps how often a visitor sees a banner. Rules are kept for the sponsor's agreement; no page applies them. */
export interface DeliveryRule extends EnteredRule {
  delivery_rule_options?: LookupRef;
  delivery_rule_value?: string | readonly Language[];
  delivery_rule_value_display: string;
  /** In seconds. */
  reset_view_counters_after: number;
  delivery_capping_per_visitor: Pick<
    DeliveryRule,
    'limit_banner_views_total' | 'limit_banner_views_per_session' | 'reset_view_counters_after'
  >;
}

export const BY_ADDRESS = 'CLIENT_IP_ADDRESS';
export const BY_LANGUAGE = 'CLIENT_LANGUAGE';
export const LARGEST_COUNT = 9_999_999_999;

/** Whether the rule is about that variable. */
export const isBy =
  (variable: string) =>
  ({ delivery_rule_variable }: { delivery_rule_variable?: LookupRef | null }): boolean =>
    delivery_rule_variable?.lookup_name === variable;

const whole = (value: unknown) => Number.parseInt(String(value), 10) || 0;

/** The rule with all that follows from what was entered. */
export function completedRule<Rule extends EnteredRule>(rule: Rule): Rule & DeliveryRule {
  const variable = rule.delivery_rule_variable.lookup_name;
  const interval =
    whole(rule.reset_hour_counters_after) * 3600 +
    whole(rule.reset_min_counters_after) * 60 +
    whole(rule.reset_sec_counters_after);
  const capping = {
    limit_banner_views_total: whole(rule.limit_banner_views_total),
    limit_banner_views_per_session: whole(rule.limit_banner_views_per_session),
    reset_view_counters_after: interval,
  };
  const ipaddress = variable === BY_ADDRESS ? rule.ipaddress : undefined;
  const languages =
    variable === BY_LANGUAGE
      ? (rule.languages || []).flatMap((one) => LANGUAGES.filter(({ language_id }) => language_id === one.language_id))
      : undefined;
  return {
    ...rule,
    ...capping,
    ipaddress,
    languages,
    delivery_rule_options: variable === BY_ADDRESS ? rule.ipaddress_options : rule.language_options,
    delivery_rule_value: ipaddress ?? languages,
    delivery_rule_value_display: ipaddress ?? (languages ?? []).map((one) => one.language_display_name).join(':'),
    reset_hour_counters_after: Math.floor(interval / 3600),
    reset_min_counters_after: Math.floor(interval / 60) % 60,
    reset_sec_counters_after: interval % 60,
    delivery_capping_per_visitor: capping,
  };
}

const count = (max: number) => number({ required: true, min: 0, max });

export const deliveryRules = lines<EnteredRule>({
  max: 50,
  fields: {
    delivery_rule_variable: lookup('BANNER_RULE_VARIABLES', { required: true }),
    ipaddress_options: lookup('IP_ADDRESS_OPTIONS'),
    language_options: lookup('LANGUAGE_OPTIONS'),
    ipaddress: text({ min: 3, max: 120, required: isBy(BY_ADDRESS) }),
    languages: list({ required: isBy(BY_LANGUAGE) }),
    limit_banner_views_total: count(LARGEST_COUNT),
    limit_banner_views_per_session: count(LARGEST_COUNT),
    reset_hour_counters_after: count(99_999),
    reset_min_counters_after: count(999),
    reset_sec_counters_after: count(999),
  },
});
