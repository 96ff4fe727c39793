import { EVENT_REFUSALS } from '../../../domain/events/event-rules.ts';

const {
  PLACE_TAKEN,
  TOO_FAR_AHEAD,
  TOO_LONG,
  TOO_MANY_COORDINATORS,
  GROUP_NAME_TAKEN,
  TOO_FEW_SEATS,
  TOO_MANY_REPEATS,
} = EVENT_REFUSALS;

const worded = (...codes: (number | string)[]) =>
  Object.fromEntries(codes.map((code) => [code, `VALIDATION_MESSAGES.${code}`]));

export const EDIT_CODES = {
  [PLACE_TAKEN]: `COMMON_STATUS_CODES.${PLACE_TAKEN}`,
  ...worded(TOO_FAR_AHEAD, TOO_LONG, TOO_MANY_COORDINATORS, 'NOT_POSSIBLE'),
};
export const CREATE_CODES = { ...EDIT_CODES, ...worded(GROUP_NAME_TAKEN, TOO_FEW_SEATS, TOO_MANY_REPEATS) };
