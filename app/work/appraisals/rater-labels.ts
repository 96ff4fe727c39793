import type { SkillRater } from '../../../domain/work/appraisals/skill-template.ts';

export const raterLabels = (rater: SkillRater) => ({
  response: `WORK_SKILLS.WORK_RESPONSE_${rater.toUpperCase()}`,
  rating: `WORK_SKILLS.WORK_RATING_${rater.toUpperCase()}`,
  weighted: `WORK_SKILLS.WORK_WEIGHTED_RATING_${rater.toUpperCase()}`,
});
