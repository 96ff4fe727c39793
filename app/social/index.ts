export { CommentsComponent } from './posts/comments/comments.component.ts';
export { ReportPopup } from './posts/reports/report-popup.ts';
export { PeoplePicker } from './groups/people/people-picker.ts';
export { PersonActions } from './groups/people/person-actions.ts';
export { EnterpriseSports } from './profiles/enterprise-sports.ts';
export { SportNames } from './profiles/sport-names.ts';
