import { listPageNamesEnum as lists } from '../constants/list-page-names.ts';
import { pageEnum } from '../constants/pages.ts';
import { type Consultation, isOver } from '../engagement/consultations/consultation.ts';
import { isOfPlatform } from '../records/actor.ts';
import { byKind } from './listed-rows.ts';
import { isOrganizer } from './organizers.ts';
import type { RowContext, RowRule } from './row-context.ts';

/** Administrators switch what still runs; organizers and the platform at any time. */
const canSwitch = (row: Consultation, context: RowContext) =>
  isOrganizer(row, context) ||
  isOfPlatform(context) ||
  (context.role === 'ENTERPRISE_ADMIN' && !isOver(row, context.now));

const ofKind = byKind(
  {
    // A pay profile that was switched off stays off.
    'Work Payprofiles': ({ isEnabled }) => isEnabled === true,
    [lists.POLLS]: canSwitch,
    [pageEnum.Surveys]: canSwitch,
    [lists.TOURNAMENT_EVENT_PARTICIPANTS]: (row) =>
      row.tournamentEventCurrentDate! <= row.tournamentEventEndDate! && !row.tournamentEventStatus,
    [lists.SPORTS_MANAGER]: ({ sportsManagerObj }) => !!sportsManagerObj?.sport_id,
    [lists.TREASURE_HUNTS_CLUES]: ({ status }) =>
      status !== undefined && status !== pageEnum.IN_PROGRESS && status !== pageEnum.CLOSED,
  },
  true,
);

/** Whether the "Disable" / "Enable" switch can be used, or only shows the state. */
export const getCheckbox: RowRule = (row, context) => {
  const { isStatusEditable } = row as { isStatusEditable?: unknown };
  return typeof isStatusEditable === 'boolean' ? { answer: isStatusEditable } : ofKind(row, context);
};
