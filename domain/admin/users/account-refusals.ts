/** Why the server refuses what people do about their own account. The app has a text for each. */
export const ACCOUNT_REFUSALS = {
  WRONG_CODE: 2101,
  TOO_MANY_TRIES: 2102,
  RESET_ENDED: 2103,
  NAME_TAKEN: 2104,
  WRONG_REFERRAL_CODE: 2105,
  GROUPS_NOT_HANDED_OVER: 2106,
  LAST_ADMINISTRATOR: 2107,
  WRONG_PASSWORD: 2108,
} as const;
