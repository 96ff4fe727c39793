import { userProfile } from '../../../domain/admin/users/user-profile.ts';
import { poll, pollVote } from '../../../domain/engagement/polls/poll.ts';
import { survey, surveyResponse } from '../../../domain/engagement/surveys/survey.ts';
import type { AnyCore } from '../../../domain/records/record-core.ts';
import type { Condition } from '../../engine/records/conditions.ts';
import { supplement } from '../../engine/records/supplement.ts';
import { by, organizedBy, visibleConsultations } from './consultation-collection.ts';

export default supplement(userProfile, async ({ _id, enterprise }, work) => {
  const there: Condition = { path: 'enterprise.enterprise_id', is: enterprise.enterprise_id };
  const count = async (core: AnyCore, ...all: Condition[]) =>
    (await work.records.count(core, { all: [there, ...all] })).total;
  return {
    count_surveys_organizer: await count(survey, organizedBy(_id), await visibleConsultations(work, survey)),
    count_surveys_responded: await count(surveyResponse, by(_id)),
    count_polls_organizer: await count(poll, organizedBy(_id), await visibleConsultations(work, poll)),
    count_polls_voted: await count(pollVote, by(_id)),
  };
});
